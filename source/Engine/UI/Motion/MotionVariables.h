#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Drawing/Material.h"

// Numbers and curves that several motions share, so that designers can change them in one place.
namespace Norvex {

class FloatVariable final : public DataAsset {
public:
    float value = 0;

    void SetValue(float newValue) { value = newValue; }
    void SetValue(const FloatVariable &other) { value = other.value; }
    void ApplyChange(float amount) { value += amount; }
    void ApplyChange(const FloatVariable &amount) { value += amount.value; }

    static void Describe(TypeDescription<FloatVariable> type);
};

// A number that is either fixed here or read from a shared variable.
struct FloatReference {
    bool useConstant = true;
    float constantValue = 0;
    Ref<FloatVariable> variable;

    float Value() const { return useConstant ? constantValue : variable->value; }
    operator float() const { return Value(); }

    static void Describe(TypeDescription<FloatReference> type);
};

class CurveVariable final : public DataAsset {
public:
    AnimationCurve curve;

    static void Describe(TypeDescription<CurveVariable> type);
};

// A numeric parameter of a material, which a motion changes.
class MaterialVariable final : public DataAsset {
public:
    Ref<Material> sourceMaterial;
    float startValue = 0;
    std::string matParam;
    // Whether each target gets its own copy of the material.
    bool instanceMaterial = false;

    static void Describe(TypeDescription<MaterialVariable> type);
};

// The curves of a motion, over a time from 0 to 1. Curves with fewer than two keys are ignored.
class MotionCurves final : public DataAsset {
public:
    AnimationCurve posXCurve;
    AnimationCurve posYCurve;
    // In degrees.
    AnimationCurve rotationCurve;
    AnimationCurve scaleCurve;
    AnimationCurve materialCurve;
    AnimationCurve particleCurve;

    static bool IsSet(const AnimationCurve &curve) { return curve.Keys().size() > 1; }
    bool Moves() const { return IsSet(posXCurve) && IsSet(posYCurve); }
    Vector2 OffsetAt(float time) const { return {posXCurve.Evaluate(time), posYCurve.Evaluate(time)}; }

    static void Describe(TypeDescription<MotionCurves> type);
};

}
