#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Curve.h"
#include "Hostside/Canvas/CanvasGroup.h"

// Bubbles that pop up, and go at the next tap or after a while. They are drawn where their screen has them, so it puts
// them last.
namespace Tarrowby {

// How all of them come and go.
class AbstractTooltip : public Component {
public:
    static constexpr float showTime = 0.5f;
    static constexpr float hideTime = 0.25f;

    bool IsAnimating() const;
    // One that is shrinking already goes on.
    virtual void Hide();

    static void Describe(TypeDescription<AbstractTooltip> type);

protected:
    // From a show until it has been hidden; meanwhile it refuses another show.
    bool IsHeld() const { return bool(tweenRoutine); }
    bool IsHiding() const { return isHiding; }
    void Activate();
    void BeginShow(const Routine &routine);
    Routine Grow();
    void BeginHide();
    void StopTween();
    // Its object has been deactivated at the end of shrinking.
    virtual void OnHidden() = 0;

    Ref<CanvasGroup> canvasGroup;
    // What grows and shrinks.
    Ref<RectTransform> container;
    bool canCloseOnClick = false;

private:
    void OnUpdate() override;
    Routine Shrink();

    // Of the scale and the alpha, over a time from 0 to 1.
    AnimationCurve showTweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);
    AnimationCurve fadeTweenCurve = AnimationCurve::Linear(0, 0, 1, 1);

    Routine tweenRoutine;
    bool isHiding = false;
};

// Stands just where it is put. One may be shared by several targets.
class SimpleTooltip : public AbstractTooltip {
public:
    // Not after HideInstant.
    Norvex::OneShotAction<> OnHide;

    void Show(bool closesOnClick = true, bool autoHide = false, float autoHideAfterDelay = 0);
    // While it is shown at another target, it comes here when it has hidden there; only then is onStart called.
    void ShowSharedToolTipAtTarget(Transform &targetTransform, bool closesOnClick = true, bool autoHide = false,
                                   float autoHideAfterDelay = 0, Action onStart = {});
    void ShowSharedToolTipAtTarget(const Vector3 &targetPosition, bool closesOnClick = true, bool autoHide = false,
                                   float autoHideAfterDelay = 0, Action onStart = {});
    void Hide() override;
    void HideInstant();

    // Until it has shrunk.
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
