/*
 * Computes how much of a movement is done at a time from 0 to 1. Eased() answers the ends and the
 * three simple kinds itself and derives the others from the In curves in BeginSlowly(). For that,
 * the enum must keep its order from InSine on: In, Out and InOut of each family, side by side.
 */
#include "Hostside/Animation/Eases.h"

#include "Foundation/Describe.h"

#include <cmath>

namespace Hostside {

// A new kind needs its name here as well as its place in the enum.
DESCRIBED_ENUM(EaseKind, "Hostside.EaseKind", {"Smooth", EaseKind::Smooth}, {"Linear", EaseKind::Linear},
               {"Hold", EaseKind::Hold}, {"InSine", EaseKind::InSine}, {"OutSine", EaseKind::OutSine},
               {"InOutSine", EaseKind::InOutSine}, {"InQuad", EaseKind::InQuad}, {"OutQuad", EaseKind::OutQuad},
               {"InOutQuad", EaseKind::InOutQuad}, {"InCubic", EaseKind::InCubic}, {"OutCubic", EaseKind::OutCubic},
               {"InOutCubic", EaseKind::InOutCubic}, {"InQuart", EaseKind::InQuart}, {"OutQuart", EaseKind::OutQuart},
               {"InOutQuart", EaseKind::InOutQuart}, {"InQuint", EaseKind::InQuint}, {"OutQuint", EaseKind::OutQuint},
               {"InOutQuint", EaseKind::InOutQuint}, {"InExpo", EaseKind::InExpo}, {"OutExpo", EaseKind::OutExpo},
               {"InOutExpo", EaseKind::InOutExpo}, {"InCirc", EaseKind::InCirc}, {"OutCirc", EaseKind::OutCirc},
               {"InOutCirc", EaseKind::InOutCirc}, {"InBack", EaseKind::InBack}, {"OutBack", EaseKind::OutBack},
               {"InOutBack", EaseKind::InOutBack}, {"InElastic", EaseKind::InElastic},
               {"OutElastic", EaseKind::OutElastic}, {"InOutElastic", EaseKind::InOutElastic},
               {"InBounce", EaseKind::InBounce}, {"OutBounce", EaseKind::OutBounce},
               {"InOutBounce", EaseKind::InOutBounce})

namespace {

// Returns the In curve of an ease, such as InSine. The Out curve is the same one turned by 180 degrees.
float BeginSlowly(EaseKind family, float t) {
    switch (family) {
    case EaseKind::InSine:
        return 1 - std::cos(t * Math::Pi / 2);
    case EaseKind::InQuad:
        return t * t;
    case EaseKind::InCubic:
        return t * t * t;
    case EaseKind::InQuart:
        return t * t * t * t;
    case EaseKind::InQuint:
        return t * t * t * t * t;
    case EaseKind::InExpo:
        // At 0 this would give about 0.001 instead of 0, which is why Eased() answers the ends
        // itself.
        return std::exp2(10 * (t - 1));
    case EaseKind::InCirc:
        return 1 - std::sqrt(1 - t * t);
    case EaseKind::InBack: {
        constexpr float pullBack = 1.70158f;
        // Stays below 0 until t is about 0.63; at 0.5 it is about -0.088.
        return t * t * ((pullBack + 1) * t - pullBack);
    }
    case EaseKind::InElastic: {
        constexpr float period = 0.3f;
        // The shift by a quarter of the period puts the sine at -1 when t is 1, so the curve ends
        // at exactly 1.
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Math::Pi / period);
    }
    default: {
        // Four bounces, each half as long as the next.
        constexpr float unit = 1 / 2.75f;
        const float fall = 1 - t;
        // Each parabola reaches 1 at its end, where the next one starts, so there are no jumps.
        // For t = 0.5 the fall is 0.5, which the second one covers: 1 - (0.015625 + 0.75) =
        // 0.234375.
        for (const auto &[end, middle, height] :
             {std::array{unit, 0.0f, 0.0f}, std::array{2 * unit, 1.5f * unit, 0.75f},
              std::array{2.5f * unit, 2.25f * unit, 0.9375f}, std::array{1.0f, 2.625f * unit, 0.984375f}}) {
            if (fall <= end)
                return 1 - ((fall - middle) * (fall - middle) / (unit * unit) + height);
        }
        return 0;
    }
    }
}

}

float Eased(EaseKind kind, float time) {
    if (time <= 0)
        return 0;
    if (time >= 1)
        return 1;
    if (kind == EaseKind::Smooth)
        return Math::SmoothStep(0, 1, time);
    if (kind == EaseKind::Linear)
        return time;
    if (kind == EaseKind::Hold)
        return 0;
    // OutCubic, for example, has place 7: rounded down to 6 it leads to InCubic, and the remainder
    // 1 selects the Out curve.
    const int place = int(kind) - int(EaseKind::InSine);
    const auto family = EaseKind(int(EaseKind::InSine) + place / 3 * 3);
    const auto in = [family](float t) { return BeginSlowly(family, t); };
    const auto out = [family](float t) { return 1 - BeginSlowly(family, 1 - t); };
    if (place % 3 == 0)
        return in(time);
    if (place % 3 == 1)
        return out(time);
    // Both halves run at double speed and half height and meet at 0.5. InOutQuad gives 0.125 at
    // 0.25 and 0.875 at 0.75.
    return time < 0.5f ? in(time * 2) / 2 : 0.5f + out(time * 2 - 1) / 2;
}

}
