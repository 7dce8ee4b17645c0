#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Drawing/Material.h"

// Numbers and curves that designers tune in one place for many motions.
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

// A number of its own, or a shared one as it is at the moment.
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

// The number of a material that a motion drives.
class MaterialVariable final : public DataAsset {
public:
    Ref<Material> sourceMaterial;
    float startValue = 0;
    std::string matParam;
    // Every target gets a copy.
    bool instanceMaterial = false;

    static void Describe(TypeDescription<MaterialVariable> type);
};

// What changes in a motion, over a time from 0 to 1. Curves with fewer than two keys take no part.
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
