/*
 * Holds what the things on a map page share: an id, a rotation, the record they were made from,
 * and the placing of their transform. An object is set up or given its data, shown, and later put
 * back by Reset, which subclasses extend with their own cleaning.
 */
#include "Game/Map/Objects/IslandObject.h"

#include "Game/Map/IslandCanvasLayoutConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

Vector3 IslandObject::Position() const { return ContentRoot()->GetTransform()->LocalPosition(); }

Vector3 IslandObject::Scale() const { return ContentRoot()->GetTransform()->LocalScale(); }

void IslandObject::Reset() {
    id = 0;
    // Gives up this object's share of the record, so a pooled object doesn't keep it alive.
    objData = nullptr;
    rotation = 0;
    SetActive(false);
    // The scale must be named, because a size of zero would make the object vanish.
    SetTransformData({.Scale = Vector3::One});
}

void IslandObject::SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle) {
    id = identifier;
    rotation = angle;
    // The qualified call skips virtual dispatch, so a subclass's own SetTransformData doesn't run
    // here.
    IslandObject::SetTransformData({position, scale, {0, 0, angle}});
}

bool IslandObject::Setup(const Data &data) {
    objData = data;
    return data != nullptr;
}

void IslandObject::SetTransformData(const TransformDefinition &record) {
    GetTransform()->SetLocalPosition(record.Position);
    GetTransform()->SetLocalScale(record.Scale);
    GetTransform()->SetEulerAngles(record.Rotation);
}

// The result is dereferenced unchecked, so the configuration must be available before an object
// asks for it.
const IslandCanvasLayoutConfig &IslandObject::LayoutConfig() {
    return *Norvex::Services::Config()->Get<IslandCanvasLayoutConfig>();
}

void IslandObject::Show(const Ref<SceneObject> &part, bool isShown) {
    if (part)
        part->SetActive(isShown);
}

void IslandObject::Enable(Component *part, bool isEnabled) {
    if (part)
        part->SetEnabled(isEnabled);
}

void IslandObject::Describe(TypeDescription<IslandObject> type) {
    type.Base<Component>().Fields<&IslandObject::templateRoot, &IslandObject::animationRoot>();
}
DESCRIBED_TYPE(IslandObject, "Tarrowby.IslandObject")

}
