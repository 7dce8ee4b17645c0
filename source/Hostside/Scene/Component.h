#pragma once

#include "Foundation/Object.h"
#include "Hostside/Frames/Routine.h"

#include <array>
#include <memory>
#include <string_view>
#include <vector>

namespace Hostside {

class Component;
class SceneObject;
class Stage;
class Transform;

// The look-ups that a scene object and its components share. T is a class of components, a base of some, or an
// interface.
class ComponentAccess {
public:
    Transform *GetTransform() const;

    // The first such component on the object, or null.
    template <typename T>
    T *GetComponent() const {
        return First<T>(Where::Here, true);
    }
    // The first such component on the object, or on its nearest ancestor that has one; null if there is none.
    template <typename T>
    T *GetComponentInParent(bool includeInactive = false) const {
        return First<T>(Where::Above, includeInactive);
    }
    // The first such component on the object or below it, depth first; null if there is none.
    template <typename T>
    T *GetComponentInChildren(bool includeInactive = false) const {
        return First<T>(Where::Below, includeInactive);
    }
    template <typename T>
    std::vector<T *> GetComponents() const {
        return All<T>(Where::Here, true);
    }
    template <typename T>
    std::vector<T *> GetComponentsInParent(bool includeInactive = false) const {
        return All<T>(Where::Above, includeInactive);
    }
    template <typename T>
    std::vector<T *> GetComponentsInChildren(bool includeInactive = false) const {
        return All<T>(Where::Below, includeInactive);
    }

    // On an active object, the new component is created and enabled before this returns.
    template <typename T>
    T *AddComponent() const {
        return static_cast<T *>(Add(std::unique_ptr<Component>(new T())));
    }
    Component *AddComponent(const Type &type) const;
    template <typename T>
    T *GetOrAddComponent() const {
        T *existing = GetComponent<T>();
        return existing ? existing : AddComponent<T>();
    }

protected:
    ComponentAccess() = default;
    ~ComponentAccess() = default;

    SceneObject *host = nullptr;

private:
    friend class ObjectTree;

    enum class Where { Here, Above, Below };
    // Returns the component as the wanted class, or null.
    using Cast = void *(*)(Component *component);
    // Called for each component that fits. Returning true ends the search.
    using Visitor = bool (*)(void *result, void *component);

    void Search(Where where, bool includeInactive, Cast cast, Visitor visit, void *result) const;
    Component *Add(std::unique_ptr<Component> component) const;

    template <typename T>
    static void *CastTo(Component *component) {
        return dynamic_cast<T *>(component);
    }
    template <typename T>
    T *First(Where where, bool includeInactive) const {
        T *first = nullptr;
        const Visitor take = [](void *result, void *component) {
            *static_cast<T **>(result) = static_cast<T *>(component);
            return true;
        };
        Search(where, includeInactive, &CastTo<T>, take, &first);
        return first;
    }
    template <typename T>
    std::vector<T *> All(Where where, bool includeInactive) const {
        std::vector<T *> all;
        const Visitor take = [](void *result, void *component) {
            static_cast<std::vector<T *> *>(result)->push_back(static_cast<T *>(component));
            return false;
        };
        Search(where, includeInactive, &CastTo<T>, take, &all);
        return all;
    }
};

// A piece of behaviour on a scene object. The engine makes, calls and ends components; other code keeps a Ref to them.
//
// OnCreated is called once, when the fields are set and the object is first active. OnEnabled and OnDisabled are called
// whenever the component begins and ceases to be enabled on an active object. OnStart comes once, before the first
// update. OnDestroyed comes last, if OnCreated was called. All may do anything, even destroy their own object. An
// exception is reported on the console, and ends only that call.
class Component : public Object, public RoutineOwner, public ComponentAccess {
public:
    ~Component() override;

    SceneObject *Host() const { return host; }
    // A component has the name of its object.
    const std::string &Name() const override;
    void SetName(std::string name) override;

    // The component's own switch. Switching it off leaves its routines running, unlike deactivating the object.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    // True between OnEnabled and OnDisabled.
    bool IsActiveAndEnabled() const { return isTakingPart; }

    // Called when fields have been written by name, by an animation or a tool. Subclasses update here what they made
    // from the fields.
    virtual void OnFieldsChanged() {}
    // Called when an animation has written only this field, as it may in every frame.
    virtual void OnFieldAnimated(const void *field) { OnFieldsChanged(); }

    static void Describe(TypeDescription<Component> type);

protected:
    Component() = default;

    // Called when the component has been put on its object, even on that of a template; its fields are not set yet. A
    // component that needs another one adds it here.
    virtual void OnAttached() {}
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    // To prepare something over several frames, start a routine here.
    virtual void OnStart() {}
    virtual void OnDisabled() {}

    // OnApplicationPause is called when the program goes to the background or comes back. It is also called with the
    // current state just before OnStart, and with true before the end of the program.
    virtual void OnApplicationPause(bool isPaused) {}
    virtual void OnApplicationFocus(bool hasFocus) {}
    virtual void OnApplicationQuit() {}
    virtual void OnRectSizeChanged() {}

    bool CanStartRoutines() const override;

private:
    friend ComponentAccess;
    friend class ObjectTree;
    friend SceneObject;
    friend Stage;
    friend Transform;

    // Called in every fixed step or frame, in the order of enabling. If a subclass doesn't override one, the version
    // here makes the stage stop calling it. They are private because nobody else may call them.
    virtual void OnFixedStep();
    virtual void OnUpdate();
    virtual void OnLateUpdate();

    enum Duty : uint8_t { Start, FixedStep, Update, LateUpdate };
    static constexpr size_t dutyCount = 4;
    static constexpr int unused = -2;
    static constexpr int idle = -1;

    void CreateOnce();
    void UpdateTakingPart();
    // Calls OnDisabled and OnDestroyed, as far as they are due. The memory stays for its owner to free.
    void Finish();

    bool isEnabled = true;
    bool isCreated = false;
    bool isTakingPart = false;
    bool isFinishing = false;
    // The component's index in the stage's list for each Duty. `idle` means that it isn't in the list, and `unused`
    // that it needs no further call of this kind.
    std::array<int, dutyCount> places{idle, idle, idle, idle};
};

// Ends a scene object with all below it, or one component: at the end of the frame's updates, or after `delay` seconds
// of game time. Null, and an object that has ended already, are ignored.
void Destroy(Object *object, float delay = 0);
template <typename T>
void Destroy(const Ref<T> &object, float delay = 0) {
    Destroy(object.Get(), delay);
}
// Ends the object before this returns. Its memory is freed later, so its own functions may call this.
void DestroyImmediate(Object *object);
template <typename T>
void DestroyImmediate(const Ref<T> &object) {
    DestroyImmediate(object.Get());
}

}

using namespace Hostside;
