#pragma once

#include "Game/Rewards/RewardHolderView.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

// Celebrates one reward where it stands, within the view of an event: it pops, floats up and fades, and tells its
// owner. Reset it before the next one.
class MinorRewardFlowContainer final : public Component {
public:
    void UpdateViewData(const RewardHolderView::ViewData &viewData) { rewardIconView->UpdateViewData(viewData); }
    void UpdateViewData(const Norvex::RewardModel &reward) { rewardIconView->UpdateViewData(&reward, true); }
    void Display() { rewardIconView->Display(); }

    void PlayRewardAnimation(Action callback);
    void PlayRewardResetAnimation(Action callback);
    void ResetImmediate();
    // How long to wait after that.
    float ResetImmediateAnimationClipLength() const { return resetImmediateAnimationClip->Length(); }
    void ResetAllTriggers();
    void ResetTweenComponents();
    // A flight goes on, but tells nobody.
    void CleanUp();

    // For its clips.
    void PlayPop();
    void PlayTween();
    void OnRewardAnimationOver() { Action{onRewardAnimationOver}(); }
    void OnResetRewardAnimationOver() { Action{onResetAnimationOver}(); }

    static void Describe(TypeDescription<MinorRewardFlowContainer> type);

protected:
    void OnCreated() override;

private:
    Routine Fly();

    Ref<Animator> rewardAnimator;
    Ref<RewardHolderView> rewardIconView;
    Ref<AnimationClip> resetImmediateAnimationClip;
    // The first rises to the height of the second.
    Ref<Transform> tweenTarget;
    Ref<Transform> tweenEndTarget;
    Ref<CanvasGroup> tweenCanvasGroup;
    // In seconds. That of the flight comes from the live configuration, unless this is blocked.
    float popDuration = 0.2f;
    float tweenDuration = 0.2f;
    bool blockTweenDurationConfigOverride = false;
    float tweenDelay = 0;
    // The part of the flight after which the owner is told.
    float tweenDurationCompletePercent = 1;

    Action onRewardAnimationOver;
    Action onResetAnimationOver;
    // As designers left it. It may be reset before it is ever switched on.
    struct Rest {
        Vector3 position, scale;
    };
    std::optional<Rest> rest;
    Routine tweenCo;
    TweenSequence flight;
};

}
