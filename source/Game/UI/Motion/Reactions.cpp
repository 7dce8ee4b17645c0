/*
 * Moves an interface element for the length of a jolt, and turns another element against the
 * object it follows. On each update, a timer decides whether the curves still count; their values
 * go into the fields ending in Add, which are then put on top of the resting pose. The evaluation
 * therefore has to run before the transform and the material are written.
 */
#include "Game/UI/Motion/Reactions.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

void CTRL_UIReact::OnUpdate() {
    evaluateReactions();
    applyTransforms();
    if (animMaterial)
        applyMaterialVales();
}

// Writes the curve's value alone, whereas squash and scale are added to a value at rest.
void CTRL_UIReact::applyMaterialVales() {
    if (animImage->SharedMaterial())
        animImage->SharedMaterial()->SetFloat(materialReactProperty, materialValAdd);
}

void CTRL_UIReact::evaluateReactions() {
    // With a reactTime of 0, a timer at 0 returns here too, so the division below never sees 0 /
    // 0.
    if (reactTimer >= reactTime) {
        squashAdd = scaleAdd = rotateAdd = 0;
        return;
    }
    reactTimer += FrameTime::Delta();
    const float time = reactTimer / reactTime;
    squashAdd = squashReactCurve.Evaluate(time) * squashReactVal;
    scaleAdd = scaleReactCurve.Evaluate(time) * scaleReactVal;
    rotateAdd = rotateReactCurve.Evaluate(time) * rotateReactVal;
    materialValAdd = materialReactCurve.Evaluate(time) * materialReactVal;
}

void CTRL_UIReact::applyTransforms() {
    const float squashed = squash + squashAdd;
    const float scale = scaleMaster + scaleAdd;
    // A negative squash exchanges the factors, so that stretching mirrors squashing. With factors
    // (1, 0.5) and a scale of 1, a squash of 0.2 gives 1.2 by 0.9, and -0.2 gives 0.9 by 1.2.
    const Vector2 factor = squashed > 0 ? squashFactor : Vector2(squashFactor.y, squashFactor.x);
    animObject->SetLocalScale({scale + squashed * factor.x, scale - squashed * factor.y, scale});
    animObject->SetEulerAngles({0, 0, rotateAdd});
}

void CTRL_UIFollowTransform::trackTransform() {
    if (!sourceTransform || !targetRectTransform)
        return;
    const Vector3 &scale = sourceTransform->LocalScale();
    targetRectTransform->SetEulerAngles({0, 0, rotateOffset - sourceTransform->EulerAngles().z});
    targetRectTransform->SetLocalScale(Vector3(scale.y, scale.x, scale.z) + scaleOffset);
}

// reactTimer isn't listed: OnCreated sets it to reactTime, so that a new element starts at rest.
void CTRL_UIReact::Describe(TypeDescription<CTRL_UIReact> type) {
    using Self = CTRL_UIReact;
    type.Base<Component>()
        .Fields<&Self::animObject, &Self::animImage, &Self::squash, &Self::scaleMaster, &Self::squashFactor,
                &Self::reactTime, &Self::squashReactVal, &Self::squashReactCurve, &Self::scaleReactVal,
                &Self::scaleReactCurve, &Self::rotateReactVal, &Self::rotateReactCurve, &Self::animMaterial,
                &Self::materialReactProperty, &Self::materialReactVal, &Self::materialReactCurve>()
        .Methods<&Self::startReact>();
}
void CTRL_UIFollowTransform::Describe(TypeDescription<CTRL_UIFollowTransform> type) {
    type.Base<Component>()
        .Fields<&CTRL_UIFollowTransform::sourceTransform, &CTRL_UIFollowTransform::targetRectTransform,
                &CTRL_UIFollowTransform::rotateOffset, &CTRL_UIFollowTransform::scaleOffset>();
}

DESCRIBED_TYPE(CTRL_UIReact, "Tarrowby.CTRL_UIReact")
DESCRIBED_TYPE(CTRL_UIFollowTransform, "Tarrowby.CTRL_UIFollowTransform")

}
