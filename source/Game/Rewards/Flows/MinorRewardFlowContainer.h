#pragma once

#include "Game/Rewards/RewardHolderView.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

// Celebrates one reward at its place in the view of an event: it pops, floats up and fades, and calls its owner back.
// Has to be reset before the next reward.
class MinorRewardFlowContainer final : public Component {
public:
    void UpdateViewData(const RewardHolderView::ViewData &viewData) { rewardIconView->UpdateViewData(viewData); }
    void UpdateViewData(const Norvex::RewardModel &reward) { rewardIconView->UpdateViewData(&reward, true); }
    void Display() { rewardIconView->Display(); }

    void PlayRewardAnimation(Action callback);
    void PlayRewardResetAnimation(Action callback);
    void ResetImmediate();
    // How long to wait after ResetImmediate.
    float ResetImmediateAnimationClipLength() const { return resetImmediateAnimationClip->Length(); }
    void ResetAllTriggers();
    void ResetTweenComponents();
    // Drops the callbacks. A flight that is under way goes on.
    void CleanUp();

    // For animation clips, which call these functions by name.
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
    // tweenTarget rises to the height of tweenEndTarget.
    Ref<Transform> tweenTarget;
    Ref<Transform> tweenEndTarget;
    Ref<CanvasGroup> tweenCanvasGroup;
    // In seconds. The live configuration replaces tweenDuration, unless blockTweenDurationConfigOverride is true.
    float popDuration = 0.2f;
    float tweenDuration = 0.2f;
    bool blockTweenDurationConfigOverride = false;
    float tweenDelay = 0;
    // The share of the flight after which the owner is called back.
    float tweenDurationCompletePercent = 1;

    Action onRewardAnimationOver;
    Action onResetAnimationOver;
    // The position of tweenTarget and the scale of this object, as designers left them. Noted at the first reset, which
    // may come before OnCreated.
    struct Rest {
        Vector3 position, scale;
    };
    std::optional<Rest> rest;
    Routine tweenCo;
    TweenSequence flight;
};

}
