/*
 * Fades graphics and groups and scrolls views, one step per frame. Each routine reads the starting
 * value once, adds up the frame times and sets a value between start and target, so a change made
 * elsewhere to the same value is overwritten in the next step.
 */
#include "Game/UI/Motion/Tweens.h"

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

static float FadedPart(float elapsed, float duration, const AnimationCurve &curve) {
    // The last frame usually overshoots, so the time is capped: 1.2 seconds of a 1-second fade
    // count as 1. Without a curve, the fade is linear.
    const float time = std::min(elapsed / duration, 1.0f);
    return curve.IsEmpty() ? time : curve.Evaluate(time);
}

Routine Tweens::DoAlpha(Graphic &graphic, float endValue, float duration, Action onComplete,
                        AnimationCurve animationCurve) {
    const Color start = graphic.Color();
    for (float elapsed = 0; elapsed < duration;) {
        // Time is added before the alpha is set, so the last pass reaches a time of 1. With a
        // duration of 1 and frames of 0.4 seconds, the passes use 0.4, 0.8 and 1.
        elapsed += FrameTime::Delta();
        graphic.SetColor(start.WithAlpha(Math::Lerp(start.a, endValue, FadedPart(elapsed, duration, animationCurve))));
        co_await NextFrame();
    }
    onComplete();
}

Routine Tweens::DoAlpha(CanvasGroup &group, float endValue, float duration, Action onComplete,
                        AnimationCurve animationCurve) {
    const float start = group.Alpha();
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += FrameTime::Delta();
        group.SetAlpha(Math::Lerp(start, endValue, FadedPart(elapsed, duration, animationCurve)));
        co_await NextFrame();
    }
    onComplete();
}

Routine Tweens::ScrollTo(ScrollView &view, float targetPos, float duration, bool scrollAxisVertical,
                         EaseFunction ease) {
    const auto axis = scrollAxisVertical ? RectTransform::Axis::Vertical : RectTransform::Axis::Horizontal;
    const Ref<RectTransform> content = view.Content();
    const auto place = [&](float coordinate) {
        Vector2 position = content->AnchoredPosition();
        // Changes one coordinate only, so the content keeps its place on the other axis.
        Along(position, axis) = coordinate;
        content->SetAnchoredPosition(position);
    };
    const float start = Along(content->AnchoredPosition(), axis);
    // A distance below 1 isn't animated; the content goes straight to the target. Otherwise,
    // halfway through a scroll from 0 to 200, EaseOut gives 0.75 and thus 150.
    for (float journey = 0; journey < duration && std::abs(targetPos - start) >= 1;) {
        journey += FrameTime::Delta();
        place(Math::Lerp(start, targetPos, ease(Math::Clamp01(journey / duration))));
        co_await NextFrame();
        if (view.IsDragging() || Hostside::Input::ScrollDelta() != Vector2::Zero)
            co_return;
    }
    place(targetPos);
    // Keeps leftover movement of the view from carrying the content past the target.
    view.StopMovement();
}

}
