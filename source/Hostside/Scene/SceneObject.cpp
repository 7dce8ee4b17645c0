#include "Hostside/Scene/SceneObject.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/SceneChanges.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {

SceneObject::SceneObject(std::string_view name, std::unique_ptr<Transform> newTransform) {
    SetName(std::string(name));
    host = this;
    transform = newTransform.get();
    transform->host = this;
    components.push_back(std::move(newTransform));
}

SceneObject::~SceneObject() = default;

void SceneObject::Describe(TypeDescription<SceneObject> type) {
    type.Base<Object>()
        .Abstract()
        .Property<&SceneObject::IsActiveSelf, &SceneObject::SetActive>("active")
        .Methods<&SceneObject::SetActive>();
}
DESCRIBED_TYPE(SceneObject, "Hostside.SceneObject")

SceneObject *SceneObject::New(std::string_view name, Transform *parent) {
    return New(name, parent, std::make_unique<Transform>());
}

SceneObject *SceneObject::New(std::string_view name, Transform *parent, std::unique_ptr<Transform> transform) {
    // The new object is owned by its parent, or by the scene.
    SceneObject *object = new SceneObject(name, std::move(transform));
    object->transform->Enter(parent, parent ? nullptr : Stage::Current().ActiveScene());
    Stage::Current().UpdateActivity(*object);
    return object;
}

void SceneObject::SetActive(bool active) {
    isActiveSelf = active;
    Stage::Current().UpdateActivity(*this);
}

bool SceneObject::IsEnding() const {
    const Transform *level = transform;
    while (level && !level->host->isFinishing)
        level = level->parent;
    return level != nullptr;
}

void SceneObject::SetLayer(int newLayer) {
    if (newLayer < 0 || newLayer > 31)
        throw OutOfRangeError("Layers go from 0 to 31");
    layer = newLayer;
}

Scene *SceneObject::GetScene() const { return transform->Root()->host->scene; }

void SceneObject::SurviveSceneLoads() {
    Stage &stage = Stage::Current();
    stage.MoveToScene(transform->Root()->host, stage.Scenes().front().get());
}

void SceneObject::RequireOwnLife() const {
    if (!transform->parent && !scene)
        throw InvalidOperationError("\"" + Name() + "\" is a template: only its copies can be moved or destroyed");
}

Component *SceneObject::Attach(std::unique_ptr<Component> component) {
    Component &added = *component;
    added.host = this;
    if (dynamic_cast<Transform *>(&added))
        ReplaceTransform(std::unique_ptr<Transform>(static_cast<Transform *>(component.release())));
    else
        components.push_back(std::move(component));
    added.OnAttached();
    if (GetScene()) {
        ++SceneChanges::count;
        added.CreateOnce();
        added.UpdateTakingPart();
    }
    return &added;
}

// An object has exactly one transform, so the new one takes over the place in the hierarchy.
void SceneObject::ReplaceTransform(std::unique_ptr<Transform> replacement) {
    Transform &replaced = *transform;
    transform = replacement.get();
    transform->host = this;
    transform->TakeOver(replaced);
    std::unique_ptr<Component> old = std::exchange(components.front(), std::move(replacement));
    old->Finish();
    Stage::Current().buried.push_back(std::move(old));
}

SceneObject *SceneObject::Find(std::string_view nameOrPath) {
    const size_t slash = nameOrPath.find('/');
    if (slash != std::string_view::npos) {
        SceneObject *root = Find(nameOrPath.substr(0, slash));
        Transform *found = root ? root->transform->Find(nameOrPath.substr(slash + 1)) : nullptr;
        return found ? found->host : nullptr;
    }
    return Stage::Current().FindActive([nameOrPath](const SceneObject &object) { return object.Name() == nameOrPath; });
}

SceneObject *SceneObject::FindWithTag(std::string_view tag) {
    return Stage::Current().FindActive([tag](const SceneObject &object) { return object.tag == tag; });
}

namespace {

struct LayerNames {
    std::vector<std::string> names{"Default"};
};
constinit ProcessWide<LayerNames> layerNames;

}

int Layers::Named(std::string_view name) {
    std::vector<std::string> &names = layerNames.Get().names;
    const auto found = std::ranges::find(names, name);
    const int layer = int(found - names.begin());
    if (found == names.end()) {
        if (names.size() == 32)
            throw InvalidOperationError("There is no layer left for \"" + std::string(name) + "\"");
        names.emplace_back(name);
    }
    return layer;
}

std::string Layers::NameOf(int layer) {
    const std::vector<std::string> &names = layerNames.Get().names;
    return size_t(layer) < names.size() ? names[size_t(layer)] : "";
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (const std::string_view name : names)
        mask |= 1u << Named(name);
    return mask;
}

}
