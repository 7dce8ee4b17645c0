#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

// Pieces of a popup's art that answer to what happens around them.
namespace Tarrowby {

// A short jolt, as when something lands in a bar: a squash, a bump, a wobble and a value of the material. Each is a
// curve over a time from 0 to 1, times a value.
class CTRL_UIReact final : public Component {
public:
    // Seconds into the jolt.
    float reactTimer = 0;

    // Also while one runs.
    void startReact() { reactTimer = 0; }

    static void Describe(TypeDescription<CTRL_UIReact> type);

protected:
    void OnCreated() override { reactTimer = reactTime; }

private:
    void OnUpdate() override;
    void evaluateReactions();
    void applyTransforms();
    void applyMaterialVales();

    Ref<RectTransform> animObject;
    Ref<Image> animImage;
    // At rest.
    float squash = 0;
    float scaleMaster = 1;
    // How much a squash widens, and how much it narrows.
    Vector2 squashFactor = Vector2::One;
    float reactTime = 0;

    float squashReactVal = 0, scaleReactVal = 0, rotateReactVal = 0;
    AnimationCurve squashReactCurve, scaleReactCurve, rotateReactCurve;
    bool animMaterial = false;
    std::string materialReactProperty = "_RimGlow_Val";
    float materialReactVal = 1;
    AnimationCurve materialReactCurve;

    float squashAdd = 0, scaleAdd = 0, rotateAdd = 0, materialValAdd = 0;
};

// Turns an element against the turn of another object, and gives it that one's scale with width and height exchanged.
class CTRL_UIFollowTransform final : public Component {
public:
    static void Describe(TypeDescription<CTRL_UIFollowTransform> type);

private:
    void OnUpdate() override { trackTransform(); }
    void trackTransform();

    Ref<Transform> sourceTransform;
    Ref<RectTransform> targetRectTransform;
    // In degrees.
    float rotateOffset = 0;
    Vector3 scaleOffset;
};

}
