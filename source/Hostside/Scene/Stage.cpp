#include "Hostside/Scene/Stage.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Patience.h"
#include "Hostside/Scene/SceneChanges.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/InputShare.h"

#include <algorithm>

namespace Hostside {

static constinit ProcessWide<Stage> theStage;

Stage &Stage::Current() { return theStage.Get(); }

Stage::Stage() {
    // Creates the content loader before any component, so that assets outlive the components that use them.
    ContentLoader::Current();
    for (const std::string_view name : {"Survivors", "Start"})
        scenes.push_back(std::make_unique<Scene>(name));
    FrameLoop &loop = FrameLoop::Current();
    loop.AddStep(FramePhase::FixedStep, Delegate(this, &Stage::Perform<Component::FixedStep, &Component::OnFixedStep>));
    loop.AddStep(FramePhase::Update, Delegate(this, &Stage::Perform<Component::Update, &Component::OnUpdate>));
    loop.AddStep(FramePhase::LateUpdate,
                 Delegate(this, &Stage::Perform<Component::LateUpdate, &Component::OnLateUpdate>));
    loop.AddStep(FramePhase::Destroy, Delegate(this, &Stage::RunEnds));
}

Stage::~Stage() { EndAll(); }

Scene::~Scene() {
    for (Transform *root : roots)
        std::unique_ptr<SceneObject>(root->Host()).reset();
}

// --- Scenes ---

Scene *Stage::CreateScene(std::string_view name) { return scenes.emplace_back(std::make_unique<Scene>(name)).get(); }

void Stage::MoveToScene(SceneObject *object, Scene *scene) {
    Require(object, "scene object").RequireOwnLife();
    object->transform->SetParent(nullptr);
    // A callback for the new parent may have destroyed the object.
    if (!object->IsAlive())
        return;
    object->transform->LeaveSiblings();
    object->transform->Enter(nullptr, scene);
}

void Stage::UnloadScene(Scene *scene) {
    const bool isNeeded = scene == scenes[0].get() || scene == scenes[1].get();
    if (isNeeded)
        throw InvalidOperationError("The scene \"" + scene->Name() + "\" only ends when another one is loaded");
    Require(scene, "scene").isUnloading = true;
}

void Stage::LoadScene(std::string_view name) { sceneToLoad = name; }

void Stage::LoadScene(int index) {
    if (index < 0 || size_t(index) >= sceneOrder.size())
        throw OutOfRangeError("There is no scene " + std::to_string(index));
    LoadScene(sceneOrder[size_t(index)]);
}

void Stage::ForEachRoot(const std::function<void(Transform &root)> &action) const {
    for (const std::unique_ptr<Scene> &scene : scenes)
        std::ranges::for_each(scene->roots, [&](Transform *root) { action(*root); });
}

SceneObject *Stage::FindActive(const std::function<bool(const SceneObject &object)> &fits) const {
    const auto search = [&](const auto &self, const std::vector<Transform *> &transforms) -> SceneObject * {
        for (const Transform *transform : transforms) {
            SceneObject *object = transform->Host();
            if (!object->isActiveInHierarchy)
                continue;
            if (fits(*object))
                return object;
            if (SceneObject *below = self(self, transform->children))
                return below;
        }
        return nullptr;
    };
    for (const std::unique_ptr<Scene> &scene : scenes) {
        if (SceneObject *found = search(search, scene->roots))
            return found;
    }
    return nullptr;
}

// --- Component updates ---

void Stage::TakeUp(Component &component, Component::Duty duty) {
    int &place = component.places[duty];
    if (place != Component::idle)
        return;
    place = int(duties[duty].members.size());
    duties[duty].members.push_back(&component);
}

void Stage::Leave(Component &component, Component::Duty duty) {
    int &place = component.places[duty];
    if (place < 0)
        return;
    duties[duty].members[size_t(place)] = nullptr;
    duties[duty].hasGaps = true;
    place = Component::idle;
}

void Stage::Dismiss(Component &component, Component::Duty duty) {
    Leave(component, duty);
    component.places[duty] = Component::unused;
}

void Stage::CloseGaps(Component::Duty duty) {
    DutyList &list = duties[duty];
    if (!std::exchange(list.hasGaps, false))
        return;
    std::erase(list.members, nullptr);
    for (size_t i = 0; i < list.members.size(); ++i)
        list.members[i]->places[duty] = int(i);
}

// OnStart may enable further components, which start in the same pass.
void Stage::StartNewcomers() {
    std::vector<Component *> &newcomers = duties[Component::Start].members;
    for (size_t i = 0; i < newcomers.size(); ++i) {
        if (Component *component = newcomers[i]) {
            Dismiss(*component, Component::Start);
            Guarded([&] { component->OnApplicationPause(isPaused); });
            if (component->IsAlive())
                Guarded([component] { component->OnStart(); });
        }
    }
    newcomers.clear();
}

template <Component::Duty duty, void (Component::*hook)()>
void Stage::Perform() {
    StartNewcomers();
    CloseGaps(duty);
    // Components that join meanwhile have their first turn in the next frame.
    const std::vector<Component *> &members = duties[duty].members;
    const bool isShared = InputShare::IsDivided();
    for (size_t i = 0, count = members.size(); i < count; ++i) {
        try {
            Component *component = members[i];
            if (component && isShared)
                InputShare::Begin(*component);
            if (component)
                (component->*hook)();
        } catch (...) {
            Console::Exception(std::current_exception());
        }
    }
    if (isShared)
        InputShare::End();
}

// --- Active and inactive objects ---

void Stage::UpdateActivity(SceneObject &object) {
    const Transform *parent = object.transform->parent;
    const bool isActive =
        object.isActiveSelf && !object.isFinishing && (!parent || parent->Host()->isActiveInHierarchy);
    if (isActive == object.isActiveInHierarchy)
        return;
    const size_t first = walkedObjects.size();
    MarkActivity(object, isActive);
    const size_t end = walkedObjects.size();

    // Only objects in a scene are live: the components of a template get no callbacks.
    const bool isLive = object.GetScene() != nullptr;
    SceneChanges::count += isLive;
    for (size_t i = first; isLive && i < end; ++i) {
        // Parents become active before their children, and inactive after them.
        const SceneObject &next = *walkedObjects[isActive ? i : end - 1 - (i - first)];
        if (isActive)
            ForEachComponent(next, [](Component &component) { component.CreateOnce(); });
        ForEachComponent(next, [](Component &component) { component.UpdateTakingPart(); });
        if (!next.isActiveInHierarchy)
            ForEachComponent(next, [](Component &component) { component.StopAllRoutines(); });
    }
    walkedObjects.resize(first);
}

void Stage::MarkActivity(SceneObject &object, bool isActive) {
    object.isActiveInHierarchy = isActive;
    walkedObjects.push_back(&object);
    for (const Transform *child : object.transform->children) {
        if (child->Host()->isActiveSelf && child->Host()->isActiveInHierarchy != isActive)
            MarkActivity(*child->Host(), isActive);
    }
}

// --- Pause, focus and quitting ---

void Stage::Tell(const std::function<void(Component &component)> &hook) {
    for (const Ref<Component> component : FindComponents<Component>()) {
        if (component && component->isCreated)
            Guarded([&] { hook(*component); });
    }
}

void Stage::SetPaused(bool paused) {
    if (std::exchange(isPaused, paused) != paused)
        Tell([paused](Component &component) { component.OnApplicationPause(paused); });
}

void Stage::SetFocused(bool focused) {
    if (std::exchange(isFocused, focused) == focused)
        return;
    Patience::OnFocus(focused);
    Tell([focused](Component &component) { component.OnApplicationFocus(focused); });
}

void Stage::Quit() {
    SetPaused(true);
    Tell([](Component &component) { component.OnApplicationQuit(); });
    EndAll();
}

// --- Destruction ---

void Destroy(Object *object, float delay) {
    if (!object || !object->IsAlive())
        return;
    const TimeSpan deadline = FrameLoop::Current().GameTime() + TimeSpan::FromSeconds(std::max(0.0f, delay));
    Stage::Current().pendingEnds.push_back({deadline, object});
}

void DestroyImmediate(Object *object) {
    if (object && object->IsAlive())
        Stage::Current().EndNow(*object);
}

void Stage::EndNow(Object &object) {
    if (auto *sceneObject = dynamic_cast<SceneObject *>(&object))
        EndObject(*sceneObject);
    else if (auto *component = dynamic_cast<Component *>(&object))
        EndComponent(*component);
    else
        object.End();
}

void Stage::EndObject(SceneObject &object) {
    if (object.isFinishing)
        return;
    object.RequireOwnLife();
    object.isFinishing = true;
    UpdateActivity(object);
    FinishTree(object);
    object.transform->LeaveSiblings();
    buried.emplace_back(&object);
}

void Stage::FinishTree(SceneObject &object) {
    object.isFinishing = true;
    const auto finishChildren = [&] {
        const std::vector<Transform *> &children = object.transform->children;
        for (size_t i = 0; i < children.size(); ++i) {
            if (!children[i]->Host()->isFinishing)
                FinishTree(*children[i]->Host());
        }
    };
    finishChildren();
    ForEachComponent(object, [](Component &component) { component.Finish(); });
    // The OnDestroyed callbacks may have added further children.
    finishChildren();
    object.End();
}

void Stage::EndComponent(Component &component) {
    SceneObject &host = *component.Host();
    if (&component == host.transform) {
        Console::Error("The transform of \"" + host.Name() + "\" ends only with its object");
        return;
    }
    component.Finish();
    ++SceneChanges::count;
    const auto place = std::ranges::find(host.components, &component, &std::unique_ptr<Component>::get);
    if (place == host.components.end())
        return;
    buried.push_back(std::move(*place));
    host.components.erase(place);
}

void Stage::RunEnds() {
    const TimeSpan now = FrameLoop::Current().GameTime();
    // By index, since callbacks may destroy further objects, which then end in the same pass.
    for (size_t i = 0; i < pendingEnds.size(); ++i) {
        const PendingEnd pending = pendingEnds[i];
        if (pending.deadline > now)
            continue;
        pendingEnds[i].object = nullptr;
        if (pending.object)
            Guarded([&] { EndNow(*pending.object); });
    }
    std::erase_if(pendingEnds, [](const PendingEnd &pending) { return !pending.object; });
    if (!sceneToLoad.empty())
        ReplaceScenes();
    EndUnloadedScenes();
    std::exchange(buried, {}).clear();
    ContentLoader::Current().FreeUnloaded();
}

void Stage::ReplaceScenes() {
    const std::string name = std::exchange(sceneToLoad, {});
    const Ref<SceneTemplate> model = ContentLoader::Current().Load<SceneTemplate>("scenes/" + name);
    if (!model)
        return;
    for (size_t i = 1; i < scenes.size(); ++i)
        scenes[i]->isUnloading = true;
    Scene *scene = scenes.insert(scenes.begin() + 1, std::make_unique<Scene>(name))->get();
    EndUnloadedScenes();
    FrameLoop::Current().RestartSceneTime();
    ObjectTree::CopyOf(*model->Root()).EnterAsRoots(*scene);
    OnSceneLoaded.Raise(scene);
}

// Removes the scenes from the list first, so that objects created in OnDestroyed join a scene that stays.
void Stage::EndUnloadedScenes() {
    const auto stays = [](const std::unique_ptr<Scene> &scene) { return !scene->isUnloading; };
    const auto unloaded = std::stable_partition(scenes.begin(), scenes.end(), stays);
    const std::vector<std::unique_ptr<Scene>> ended(std::make_move_iterator(unloaded),
                                                    std::make_move_iterator(scenes.end()));
    scenes.erase(unloaded, scenes.end());
    for (const std::unique_ptr<Scene> &scene : ended)
        EndRoots(*scene);
}

void Stage::EndAll() {
    for (size_t i = scenes.size(); i-- > 0;)
        EndRoots(*scenes[i]);
}

void Stage::EndRoots(Scene &scene) {
    // The last callbacks of an object may remove or add roots, so `i` only goes on if the object is still in its place.
    for (size_t i = 0; i < scene.roots.size();) {
        const Transform *root = scene.roots[i];
        EndObject(*root->Host());
        i += i < scene.roots.size() && scene.roots[i] == root;
    }
}

}
