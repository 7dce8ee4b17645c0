#pragma once

#include "Foundation/Curve.h"

#include <cstdint>

namespace Hostside {

// The ways from one value to another: In begins slowly, Out ends slowly. Hold keeps the first value up to the end.
enum class EaseKind : uint8_t {
    Smooth,
    Linear,
    Hold,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce
};

// The fraction of a movement that is done at a time from 0 to 1. With some eases it is below 0 or above 1 for a while.
float Eased(EaseKind kind, float time);

// One of the named eases, or a curve of a designer's own.
class TweenEase {
public:
    TweenEase(EaseKind kind = EaseKind::OutQuad) : kind(kind) {}
    TweenEase(AnimationCurve curve) : curve(std::move(curve)) {}

    float operator()(float time) const { return curve.IsEmpty() ? Eased(kind, time) : curve.Evaluate(time); }

private:
    EaseKind kind = EaseKind::Linear;
    AnimationCurve curve;
};

}

using namespace Hostside;
