/*
 * Places a landing pad and picks its picture for the running button design. Position goes to the
 * object itself, while size and angle given to SetIslandObjectData go to the inner container,
 * which is also where Scale reads the size back.
 */
#include "Game/Map/Objects/IslandLandingPad.h"

#include "Game/Map/IslandCanvasLayoutConfig.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

Vector3 IslandLandingPad::Scale() const { return padContainer->GetTransform()->LocalScale(); }

void IslandLandingPad::SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale,
                                           float angle) {
    id = identifier;
    rotation = angle;
    GetTransform()->SetLocalPosition(position);
    // The size is applied to the container below; setting it here too would multiply it, so that 2
    // would look like 4.
    GetTransform()->SetLocalScale(Vector3::One);
    padContainer->GetTransform()->SetEulerAngles({0, 0, rotation});
    padContainer->GetTransform()->SetLocalScale(scale);
    padImage->SetSprite((LayoutConfig().levelButtonABTest ? spriteABTest : spriteOriginal).Get());
}

bool IslandLandingPad::Setup(const Data &data) {
    objData = data;
    // The cast gives null both for a null record and for one of another kind, and both return
    // false.
    const auto *pad = dynamic_cast<const LandingPadData *>(data.get());
    if (pad)
        SetTransformData(pad->TransformData);
    return pad != nullptr;
}

void IslandLandingPad::Describe(TypeDescription<IslandLandingPad> type) {
    type.Base<IslandObject>()
        .Fields<&IslandLandingPad::padContainer, &IslandLandingPad::padImage, &IslandLandingPad::spriteOriginal,
                &IslandLandingPad::spriteABTest>();
}
DESCRIBED_TYPE(IslandLandingPad, "Tarrowby.IslandLandingPad")

}
