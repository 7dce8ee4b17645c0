#pragma once

#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// Root objects that are loaded and unloaded together.
class Scene final : public Target {
public:
    explicit Scene(std::string_view name) : name(name) {}
    ~Scene() override;

    const std::string &Name() const { return name; }
    const std::vector<Transform *> &Roots() const { return roots; }

private:
    friend SceneObject;
    friend Stage;
    friend Transform;

    std::string name;
    std::vector<Transform *> roots;
    bool isUnloading = false;
};

// Holds the scenes, calls their components in each frame, and destroys objects.
class Stage final : public Target {
public:
    static Stage &Current();
    Stage();
    ~Stage() override;

    // --- Scenes ---

    // The scene that new root objects belong to.
    Scene *ActiveScene() const { return scenes[1].get(); }
    // First the scene of the objects that survive loads, then the active one, then those made at run time.
    const std::vector<std::unique_ptr<Scene>> &Scenes() const { return scenes; }
    Scene *CreateScene(std::string_view name);
    // Makes the object a root of the scene.
    void MoveToScene(SceneObject *object, Scene *scene);
    // Ends a scene that was made at run time, with all its objects, at the end of the frame's updates.
    void UnloadScene(Scene *scene);

    // Replaces all scenes with this one from content/scenes, at the end of the frame's updates. Only objects that
    // survive loads stay. If the scene can't be loaded, reports this and changes nothing.
    void LoadScene(std::string_view name);
    // Loads the scene at this index in the order that the program has set.
    void LoadScene(int index);
    void SetSceneOrder(std::vector<std::string> names) { sceneOrder = std::move(names); }
    Signal<Stage, Scene *> OnSceneLoaded;

    // All components of the class, in the order of the hierarchy.
    template <typename T>
    std::vector<T *> FindComponents(bool includeInactive = false) const {
        std::vector<T *> found;
        ForEachRoot([&](Transform &root) {
            for (T *component : root.GetComponentsInChildren<T>(includeInactive))
                found.push_back(component);
        });
        return found;
    }

    // --- Called by the program that runs the frames ---

    void SetPaused(bool paused);
    bool IsPaused() const { return isPaused; }
    void SetFocused(bool focused);
    // Notifies all components of a pause and then of the end, and destroys all objects.
    void Quit();
    // Makes the main loop end after the current frame.
    void AskToQuit() { isAskedToQuit = true; }
    bool IsAskedToQuit() const { return isAskedToQuit; }

private:
    friend Component;
    friend ComponentAccess;
    friend SceneObject;
    friend Transform;
    friend class ObjectTree;
    friend void Destroy(Object *object, float delay);
    friend void DestroyImmediate(Object *object);

    // The components that are called for one duty, such as OnUpdate, in the order in which they were added. Removed
    // components are replaced by null until the list is next gone through.
    struct DutyList {
        std::vector<Component *> members;
        bool hasGaps = false;
    };
    struct PendingEnd {
        TimeSpan deadline;
        Ref<Object> object;
    };

    void ForEachRoot(const std::function<void(Transform &root)> &action) const;
    SceneObject *FindActive(const std::function<bool(const SceneObject &object)> &fits) const;

    void TakeUp(Component &component, Component::Duty duty);
    void Leave(Component &component, Component::Duty duty);
    // Stops calling the component for this duty for good, for instance because its class does not override the
    // function.
    void Dismiss(Component &component, Component::Duty duty);
    void CloseGaps(Component::Duty duty);
    void StartNewcomers();
    template <Component::Duty duty, void (Component::*hook)()>
    void Perform();

    // Updates whether the object and its descendants are active, and enables or disables their components.
    void UpdateActivity(SceneObject &object);
    void MarkActivity(SceneObject &object, bool isActive);
    // Calls the action for the components that the object has now, even if the action adds or removes some.
    template <typename F>
    void ForEachComponent(const SceneObject &object, F &&action) {
        const size_t first = walkedComponents.size();
        for (const std::unique_ptr<Component> &component : object.components)
            walkedComponents.push_back(component.get());
        for (size_t i = first, end = walkedComponents.size(); i < end; ++i)
            action(*walkedComponents[i]);
        walkedComponents.resize(first);
    }
    void Tell(const std::function<void(Component &component)> &hook);

    void EndNow(Object &object);
    void EndObject(SceneObject &object);
    void EndComponent(Component &component);
    void FinishTree(SceneObject &object);
    void RunEnds();
    void ReplaceScenes();
    void EndUnloadedScenes();
    void EndAll();
    void EndRoots(Scene &scene);

    std::vector<std::unique_ptr<Scene>> scenes;
    std::vector<std::string> sceneOrder;
    std::string sceneToLoad;

    std::array<DutyList, Component::dutyCount> duties;
    std::vector<PendingEnd> pendingEnds;
    // Ended objects stay in memory until no call into them can be running.
    std::vector<std::unique_ptr<Object>> buried;

    // The objects and components to visit, listed beforehand, since their callbacks may change the hierarchy. A nested
    // visit adds its own at the end.
    std::vector<SceneObject *> walkedObjects;
    std::vector<Component *> walkedComponents;

    bool isPaused = false;
    bool isFocused = true;
    bool isAskedToQuit = false;
};

}

using namespace Hostside;
