#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

// Components that make an element jolt when something lands in it, or that counteract another object's rotation and
// scale.
namespace Tarrowby {

// Plays a short jolt, as when something lands in a bar: squashes, scales and rotates an element, and changes a value of
// its material. Each effect is a curve over a time from 0 to 1, multiplied by a value.
class CTRL_UIReact final : public Component {
public:
    // The seconds since the jolt began.
    float reactTimer = 0;

    // Starts the jolt, or restarts it if it is still running.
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
    // The element's squash and scale at rest. A jolt adds to them.
    float squash = 0;
    float scaleMaster = 1;
    // How much a squash increases the width (x) and reduces the height (y).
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

// Gives an element the opposite rotation of another object, and that object's scale with width and height exchanged.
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
