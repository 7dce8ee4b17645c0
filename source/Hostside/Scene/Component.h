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

    // The first one on the object, or none.
    template <typename T>
    T *GetComponent() const {
        return First<T>(Where::Here, true);
    }
    // On the object or the nearest above it.
    template <typename T>
    T *GetComponentInParent(bool includeInactive = false) const {
        return First<T>(Where::Above, includeInactive);
    }
    // On the object or below it, depth first.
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

    // On an active object it is created and enabled before this returns.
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
    // The component as the wanted class, or none.
    using Cast = void *(*)(Component *component);
    // Called for each that fits; true ends the search.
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

// A piece of behaviour on a scene object. The engine makes, calls and ends it; others keep a Ref to it.
//
// Its life: the fields are set, then OnCreated runs once, when the object is active for the first time; OnEnabled and
// OnDisabled whenever it begins and ceases to take part, that is, while it is enabled on an active object; OnStart
// once, before its first update; OnDestroyed at the end, if it was ever created. Hooks may do anything, also destroy
// their own object. What one throws is reported on the console and ends that call only.
class Component : public Object, public RoutineOwner, public ComponentAccess {
public:
    ~Component() override;

    SceneObject *Host() const { return host; }
    // A component has the name of its object.
    const std::string &Name() const override;
    void SetName(std::string name) override;

    // Its own switch. Switching it off leaves its routines running, unlike deactivating the object.
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    // Between its enabled and its disabled hook.
    bool IsActiveAndEnabled() const { return isTakingPart; }

    // Fields have been written by name, by an animation or a tool: what was made from them is out of date.
    virtual void OnFieldsChanged() {}
    // An animation has written this one alone, as it may in every frame.
    virtual void OnFieldAnimated(const void *field) { OnFieldsChanged(); }

    static void Describe(TypeDescription<Component> type);

protected:
    Component() = default;

    // It has been put on its object, also on that of a template; the fields are not set yet. A component that cannot be
    // without another one adds it here.
    virtual void OnAttached() {}
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    // A start that takes several frames starts a routine here.
    virtual void OnStart() {}
    virtual void OnDisabled() {}

    // Also for going to and coming back from the background. How it stands is told just before OnStart, and a pause
    // comes before the end of the program.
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

    // Called every frame in the order of enabling. They are private, so that nobody calls these empty ones: the first
    // such call tells that the class doesn't use the hook, and it costs nothing from then on.
    virtual void OnFixedStep();
    virtual void OnUpdate();
    virtual void OnLateUpdate();

    enum Duty : uint8_t { Start, FixedStep, Update, LateUpdate };
    static constexpr size_t dutyCount = 4;
    static constexpr int unused = -2;
    static constexpr int idle = -1;

    void CreateOnce();
    void UpdateTakingPart();
    // Runs the last hooks. The memory stays for its owner to free.
    void Finish();

    bool isEnabled = true;
    bool isCreated = false;
    bool isTakingPart = false;
    bool isFinishing = false;
    // Where it stands in the stage's list for each duty.
    std::array<int, dutyCount> places{idle, idle, idle, idle};
};

// Ends a scene object with all below it, or one component: at the end of the frame's updates, or after so many seconds
// of game time. None, and what has ended already, is ignored.
void Destroy(Object *object, float delay = 0);
template <typename T>
void Destroy(const Ref<T> &object, float delay = 0) {
    Destroy(object.Get(), delay);
}
// Within the call. Memory still outlives the calls that are running.
void DestroyImmediate(Object *object);
template <typename T>
void DestroyImmediate(const Ref<T> &object) {
    DestroyImmediate(object.Get());
}

}

using namespace Hostside;
