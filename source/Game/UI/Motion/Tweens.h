#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Frames/Routine.h"

namespace Hostside {
class CanvasGroup;
class Graphic;
class ScrollView;
}

namespace Tarrowby {

// Routines that fade or scroll something, which the caller starts or awaits. A routine ends when its object is
// destroyed.
class Tweens {
public:
    using EaseFunction = float (*)(float time);

    static float Linear(float t) { return t; }
    static float EaseIn(float t) { return t * t; }
    static float EaseOut(float t) { return 1 - (1 - t) * (1 - t); }

    // Calls onComplete one frame after the fade's end. With a duration of 0, it is called at once, and the alpha
    // doesn't change.
    static Routine DoAlpha(Graphic &graphic, float endValue, float duration, Action onComplete = {},
                           AnimationCurve animationCurve = {});
    static Routine DoAlpha(CanvasGroup &group, float endValue, float duration, Action onComplete = {},
                           AnimationCurve animationCurve = {});

    // Scrolls the content to an anchored position. Ends early if the player scrolls.
    static Routine ScrollTo(ScrollView &view, float targetPos, float duration, bool scrollAxisVertical,
                            EaseFunction ease);
    static Routine LinearScrollToVertical(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, true, Linear);
    }
    static Routine LinearScrollToHorizontal(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, false, Linear);
    }
    static Routine EaseInScrollToVertical(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, true, EaseIn);
    }
    static Routine EaseInScrollToHorizontal(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, false, EaseIn);
    }
    static Routine EaseOutScrollToVertical(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, true, EaseOut);
    }
    static Routine EaseOutScrollToHorizontal(ScrollView &view, float targetPos, float duration) {
        return ScrollTo(view, targetPos, duration, false, EaseOut);
    }
};

}
