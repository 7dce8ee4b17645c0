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

// Everything that lives: the scenes, what their components do in each frame, and how objects end.
class Stage final : public Target {
public:
    static Stage &Current();
    Stage();
    ~Stage() override;

    // --- Scenes ---

    // The one that new root objects belong to.
    Scene *ActiveScene() const { return scenes[1].get(); }
    // First the one of the objects that survive loads, then the active one, then those made at run time.
    const std::vector<std::unique_ptr<Scene>> &Scenes() const { return scenes; }
    Scene *CreateScene(std::string_view name);
    // The object becomes a root there.
    void MoveToScene(SceneObject *object, Scene *scene);
    // Ends one that was made at run time, with all its objects, at the end of the frame's updates.
    void UnloadScene(Scene *scene);

    // Replaces all scenes at the end of the frame's updates with the one from content/scenes; only objects that survive
    // loads stay. One that cannot be loaded is reported, and the present ones stay.
    void LoadScene(std::string_view name);
    // By its place in the order that the program has set.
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

    // --- What the program that runs the frames tells ---

    void SetPaused(bool paused);
    bool IsPaused() const { return isPaused; }
    void SetFocused(bool focused);
    // The components hear of a pause, then of the end; then everything is torn down.
    void Quit();
    // What the game asks of the program.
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

    // Components in the order in which they took up a duty. Those that leave it leave a gap until the next walk.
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
    // Its class does not use the hook, or it has done its duty for good.
    void Dismiss(Component &component, Component::Duty duty);
    void CloseGaps(Component::Duty duty);
    void StartNewcomers();
    template <Component::Duty duty, void (Component::*hook)()>
    void Perform();

    // Brings the hooks of an object and all below it in line with its switches and its place.
    void UpdateActivity(SceneObject &object);
    void MarkActivity(SceneObject &object, bool isActive);
    // Those that the object has now, whatever the action does to it.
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

    // Stacks of what is being walked, so that hooks may change the hierarchy meanwhile.
    std::vector<SceneObject *> walkedObjects;
    std::vector<Component *> walkedComponents;

    bool isPaused = false;
    bool isFocused = true;
    bool isAskedToQuit = false;
};

}

using namespace Hostside;
