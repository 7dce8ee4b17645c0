#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Curve.h"
#include "Hostside/Canvas/CanvasGroup.h"

// Bubbles that pop up, and close at the next tap or after some time. They are drawn at their place in the screen's
// hierarchy, so screens must put them last.
namespace Tarrowby {

// The base of all tooltips, which shows and hides them.
class AbstractTooltip : public Component {
public:
    static constexpr float showTime = 0.5f;
    static constexpr float hideTime = 0.25f;

    bool IsAnimating() const;
    // Ignored if the tooltip is already being hidden.
    virtual void Hide();

    static void Describe(TypeDescription<AbstractTooltip> type);

protected:
    // Whether the tooltip is shown or still being hidden. Until it is completely hidden, it can't be shown again.
    bool IsHeld() const { return bool(tweenRoutine); }
    bool IsHiding() const { return isHiding; }
    void Activate();
    void BeginShow(const Routine &routine);
    Routine Grow();
    void BeginHide();
    void StopTween();
    // Called when its object has been deactivated at the end of shrinking.
    virtual void OnHidden() = 0;

    Ref<CanvasGroup> canvasGroup;
    // The rectangle that grows and shrinks.
    Ref<RectTransform> container;
    bool canCloseOnClick = false;

private:
    void OnUpdate() override;
    Routine Shrink();

    // The scale and the alpha of the growing tooltip, over a time from 0 to 1.
    AnimationCurve showTweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);
    AnimationCurve fadeTweenCurve = AnimationCurve::Linear(0, 0, 1, 1);

    Routine tweenRoutine;
    bool isHiding = false;
};

// A tooltip that stays where it is put. Several targets may share one.
class SimpleTooltip : public AbstractTooltip {
public:
    // Called when the tooltip has been hidden, except by HideInstant.
    Norvex::OneShotAction<> OnHide;

    void Show(bool closesOnClick = true, bool autoHide = false, float autoHideAfterDelay = 0);
    // If the tooltip is still shown at another target, it moves here once it has been hidden there. Only then is
    // onStart called.
    void ShowSharedToolTipAtTarget(Transform &targetTransform, bool closesOnClick = true, bool autoHide = false,
                                   float autoHideAfterDelay = 0, Action onStart = {});
    void ShowSharedToolTipAtTarget(const Vector3 &targetPosition, bool closesOnClick = true, bool autoHide = false,
                                   float autoHideAfterDelay = 0, Action onStart = {});
    void Hide() override;
    void HideInstant();

    // True from Show until the tooltip has shrunk.
    bool IsShowing() const { return showing; }
    auto YieldWhileShowing() const {
        return WaitWhile([tooltip = Ref(this)] { return tooltip && tooltip->IsShowing(); });
    }

    static void Describe(TypeDescription<SimpleTooltip> type);

protected:
    void OnHidden() override;

private:
    Routine ShowRoutine(bool autoHide, float delay);
    void ShowShared(bool isSameTarget, const Action &move, const Action &onStart, const Action &show);
    void ShowUntilTap() { Show(); }

    bool showing = false;
    Ref<Transform> lastTargetTransform;
    Vector3 lastTargetPosition;
};

}
