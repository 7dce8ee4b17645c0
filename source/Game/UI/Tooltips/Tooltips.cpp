/*
 * Runs the life of a tooltip as coroutines: Show starts ShowRoutine, which grows the bubble, and
 * Hide or the end of the delay starts Shrink, which deactivates the object and calls OnHidden.
 * Both are kept in tweenRoutine, which stays set while the grown bubble just stands there; IsHeld
 * relies on this. A shared tooltip that is held at another target queues its move in OnHide, so it
 * changes place only after it has shrunk.
 */
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

// Shrink leaves the alpha alone until its end, so a tooltip with an alpha of 1 doesn't count as
// animating while it shrinks.
bool AbstractTooltip::IsAnimating() const {
    return Host()->IsActiveSelf() && canvasGroup->Alpha() > 0 && canvasGroup->Alpha() < 1;
}

void AbstractTooltip::OnUpdate() {
    const auto began = [](const Touch &touch) { return touch.phase == TouchPhase::Began; };
    if (canCloseOnClick && (Input::AnyWentDown() || std::ranges::any_of(Input::Touches(), began)))
        Hide();
}

void AbstractTooltip::Activate() {
    SetEnabled(true);
    Host()->SetActive(true);
}

// If a parent is inactive, no routine starts and tweenRoutine stays empty, so the tooltip isn't
// held and a later Show can try again.
void AbstractTooltip::BeginShow(const Routine &routine) {
    StopTween();
    canvasGroup->SetAlpha(0);
    if (Host()->IsActiveInHierarchy())
        tweenRoutine = StartRoutine(routine);
}

Routine AbstractTooltip::Grow() {
    for (float elapsed = 0; elapsed < showTime;) {
        elapsed += FrameTime::Delta();
        // With frames of 0.2 seconds, the times are 0.4, 0.8 and, capped, 1 instead of 1.2, so the
        // curves end at their last value. Only the alpha is clamped; the scale may overshoot 1.
        const float time = std::min(elapsed / showTime, 1.0f);
        canvasGroup->SetAlpha(Math::Clamp01(fadeTweenCurve.Evaluate(time)));
        container->SetLocalScale(Vector3::One * showTweenCurve.Evaluate(time));
        co_await NextFrame();
    }
}

void AbstractTooltip::Hide() {
    if (isHiding)
        return;
    // Keeps Grow from setting the scale while Shrink does. An inactive tooltip is released here
    // too, but without shrinking, so OnHidden isn't called.
    StopTween();
    if (!IsActiveAndEnabled())
        return;
    BeginHide();
    SetEnabled(false);
}

// The async service runs Shrink, not this component: hiding has to end even if the screen is hidden.
void AbstractTooltip::BeginHide() {
    isHiding = true;
    tweenRoutine = Norvex::Services::Async()->StartRoutine(Shrink());
}

Routine AbstractTooltip::Shrink() {
    co_await WaitForEndOfFrame();
    for (float elapsed = 0; elapsed < hideTime;) {
        elapsed += FrameTime::Delta();
        container->SetLocalScale(Vector3::One * Math::Lerp(1, 0, elapsed / hideTime));
        co_await NextFrame();
    }
    canvasGroup->SetAlpha(0);
    Host()->SetActive(false);
    SetEnabled(false);
    // Must be cleared before OnHidden: a listener that shows the tooltip again would be turned
    // away by IsHeld.
    tweenRoutine = nullptr;
    isHiding = false;
    OnHidden();
}

void AbstractTooltip::StopTween() {
    std::exchange(tweenRoutine, {}).Stop();
    // A stopped Shrink can't reset this itself, and Hide would then be ignored.
    isHiding = false;
}

// --- Tooltips with a fixed position ---

void SimpleTooltip::Show(bool closesOnClick, bool autoHide, float autoHideAfterDelay) {
    try {
        if (IsHeld() || IsAnimating())
            return;
        showing = true;
        Activate();
        canCloseOnClick = closesOnClick;
        BeginShow(ShowRoutine(autoHide, autoHideAfterDelay));
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
    }
}

Routine SimpleTooltip::ShowRoutine(bool autoHide, float delay) {
    co_await WaitForEndOfFrame();
    co_await Grow();
    if (!autoHide)
        co_return;
    // With autoHide and a delay of 0, the bubble shrinks as soon as it has grown.
    if (delay > 0)
        co_await WaitForSeconds(delay);
    BeginHide();
}

void SimpleTooltip::ShowSharedToolTipAtTarget(Transform &targetTransform, bool closesOnClick, bool autoHide,
                                              float autoHideAfterDelay, Action onStart) {
    // Holds a Ref and checks it, since the move may run only after the tooltip has been hidden
    // elsewhere, when the target may be gone.
    const auto move = [this, target = Ref(&targetTransform)] {
        lastTargetTransform = target;
        if (target)
            GetTransform()->SetPosition(target->Position());
    };
    ShowShared(lastTargetTransform == &targetTransform, move, onStart,
               [=, this] { Show(closesOnClick, autoHide, autoHideAfterDelay); });
}

void SimpleTooltip::ShowSharedToolTipAtTarget(const Vector3 &targetPosition, bool closesOnClick, bool autoHide,
                                              float autoHideAfterDelay, Action onStart) {
    const auto move = [this, targetPosition] {
        lastTargetPosition = targetPosition;
        GetTransform()->SetPosition(targetPosition);
    };
    ShowShared(lastTargetPosition == targetPosition, move, onStart,
               [=, this] { Show(closesOnClick, autoHide, autoHideAfterDelay); });
}

// Does nothing if the tooltip is held at the same target. If it is held at another one, this
// doesn't hide it, but waits for a tap, the delay or a call of Hide.
void SimpleTooltip::ShowShared(bool isSameTarget, const Action &move, const Action &onStart, const Action &show) {
    if (!IsHeld()) {
        move();
        show();
    } else if (!isSameTarget) {
        // Copies the three actions, because the references end with this call.
        OnHide.Set([=] {
            move();
            onStart();
            show();
        });
    }
}

void SimpleTooltip::Hide() {
    canCloseOnClick = false;
    AbstractTooltip::Hide();
}

void SimpleTooltip::HideInstant() {
    // Shrink is stopped before it can reach OnHidden, so OnHide isn't invoked.
    StopTween();
    Host()->SetActive(false);
}

// Resets the state first, since a listener may show the tooltip again.
void SimpleTooltip::OnHidden() {
    showing = false;
    OnHide.Invoke();
}

void AbstractTooltip::Describe(TypeDescription<AbstractTooltip> type) {
    type.Base<Component>()
        .Fields<&AbstractTooltip::canvasGroup, &AbstractTooltip::container, &AbstractTooltip::showTweenCurve,
                &AbstractTooltip::fadeTweenCurve>()
        .Methods<&AbstractTooltip::Hide>();
}
void SimpleTooltip::Describe(TypeDescription<SimpleTooltip> type) {
    type.Base<AbstractTooltip>().Method<&SimpleTooltip::ShowUntilTap>("Show").Methods<&SimpleTooltip::HideInstant>();
}

DESCRIBED_TYPE(AbstractTooltip, "Tarrowby.AbstractTooltip")
DESCRIBED_TYPE(SimpleTooltip, "Tarrowby.SimpleTooltip")

}
