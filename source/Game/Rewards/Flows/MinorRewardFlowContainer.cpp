/*
 * Celebrates one reward in two ways that share the same callbacks: animator triggers, whose clips
 * call PlayPop, PlayTween and the functions that report the end, and a flight that Fly builds in
 * code. PlayRewardAnimation stores the callback and sets the trigger. PlayTween resets the object
 * and starts Fly, which reports through OnRewardAnimationOver. ResetTweenComponents is the common
 * way back to the resting pose and has to run before a new flight is built.
 */
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"

#include "Game/Configuration/RewardFlowConfig.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

static constexpr std::string_view REWARD_ANIMATION_TRIGGER = "trigger_CollectionComplete";
static constexpr std::string_view RESET_ANIMATION_TRIGGER = "trigger_CollectionReset";
static constexpr std::string_view RESET_ANIMATION_TRIGGER_IMMEDIATE = "trigger_CollectionResetImmediate";

// Dividing as float keeps the fraction: 25 percent gives a factor of 1.25, where whole numbers
// would give 1.
static Vector3 GrownBy(const Vector3 &scale, int32_t percent) { return scale * (1 + float(percent) / 100); }

void MinorRewardFlowContainer::OnCreated() { ResetTweenComponents(); }

// Stops the routine and kills the flight first, since a tween still running would overwrite the
// values restored below.
void MinorRewardFlowContainer::ResetTweenComponents() {
    std::exchange(tweenCo, {}).Stop();
    flight.Kill();
    // Noted once only. Noting it again on a later reset would take a half-flown position or scale
    // as the resting pose.
    if (!rest)
        rest = {tweenTarget ? tweenTarget->LocalPosition() : Vector3(), GetTransform()->LocalScale()};
    GetTransform()->SetLocalScale(rest->scale);
    if (tweenTarget)
        tweenTarget->SetLocalPosition(rest->position);
    if (tweenCanvasGroup)
        tweenCanvasGroup->SetAlpha(1);
}

void MinorRewardFlowContainer::ResetAllTriggers() {
    for (const auto trigger : {REWARD_ANIMATION_TRIGGER, RESET_ANIMATION_TRIGGER, RESET_ANIMATION_TRIGGER_IMMEDIATE})
        rewardAnimator->ResetTrigger(trigger);
}

void MinorRewardFlowContainer::ResetImmediate() {
    ResetAllTriggers();
    rewardAnimator->SetTrigger(RESET_ANIMATION_TRIGGER_IMMEDIATE);
    ResetTweenComponents();
}

void MinorRewardFlowContainer::PlayRewardResetAnimation(Action callback) {
    ResetTweenComponents();
    onResetAnimationOver = std::move(callback);
    ResetAllTriggers();
    rewardAnimator->SetTrigger(RESET_ANIMATION_TRIGGER);
    // Shows the clip's first pose already in this frame.
    rewardAnimator->Advance(0.01f);
}

void MinorRewardFlowContainer::PlayRewardAnimation(Action callback) {
    onRewardAnimationOver = std::move(callback);
    rewardAnimator->SetTrigger(REWARD_ANIMATION_TRIGGER);
}

void MinorRewardFlowContainer::CleanUp() {
    onRewardAnimationOver = onResetAnimationOver = {};
    tweenCo = {};
}

void MinorRewardFlowContainer::PlayPop() {
    const Vector3 scale = tweenTarget->LocalScale();
    const Vector3 popped = GrownBy(scale, RewardFlowConfig::Current().MinorURFPopSizePctIncrease);
    TweenSequence()
        .Append(TweenStep::Scale(GetTransform(), popped, popDuration / 2).SetEase(EaseKind::OutSine))
        .Append(TweenStep::Scale(GetTransform(), scale, popDuration / 2).SetEase(EaseKind::InOutSine));
}

void MinorRewardFlowContainer::PlayTween() {
    if (!tweenTarget)
        return Console::Error("Tween reference is missing!");
    ResetTweenComponents();
    tweenCo = StartRoutine(Fly());
}

Routine MinorRewardFlowContainer::Fly() {
    const RewardFlowConfig &config = RewardFlowConfig::Current();
    const float seconds = blockTweenDurationConfigOverride ? tweenDuration : config.MinorURFTweenDuration;
    Vector3 end = tweenTarget->Position();
    // Only the height comes from tweenEndTarget, so the flight goes straight up or down whatever
    // its x and z are.
    end.y = tweenEndTarget->Position().y;
    const Vector3 grown = GrownBy(tweenTarget->LocalScale(), config.MinorURFTweenSizePctIncrease);
    flight.AppendInterval(tweenDelay)
        .Append(TweenStep::Move(tweenTarget.Get(), end, seconds))
        .Join(TweenStep::Scale(GetTransform(), grown, seconds).SetEase(EaseKind::OutSine))
        .Join(TweenStep::Change(tweenCanvasGroup.Get(), "alpha", 0, seconds));
    // The share applies to the flight, not to the delay: 0.5 seconds, a share of 0.8 and a delay
    // of 0.1 give a wait of 0.5 seconds, while the tweens end at 0.6.
    co_await WaitForSeconds(seconds * tweenDurationCompletePercent + tweenDelay);
    // Lets go of the handle before calling back, because the callback may reset this object, and
    // ResetTweenComponents would then stop the very routine that is running it.
    tweenCo = {};
    OnRewardAnimationOver();
}

void MinorRewardFlowContainer::Describe(TypeDescription<MinorRewardFlowContainer> type) {
    using Self = MinorRewardFlowContainer;
    type.Base<Component>()
        .Fields<&Self::rewardAnimator, &Self::rewardIconView, &Self::resetImmediateAnimationClip, &Self::tweenTarget,
                &Self::tweenEndTarget, &Self::tweenCanvasGroup, &Self::popDuration, &Self::tweenDuration,
                &Self::blockTweenDurationConfigOverride, &Self::tweenDelay, &Self::tweenDurationCompletePercent>()
        .Methods<&Self::PlayPop, &Self::PlayTween, &Self::OnRewardAnimationOver, &Self::OnResetRewardAnimationOver>();
}
DESCRIBED_TYPE(MinorRewardFlowContainer, "Tarrowby.MinorRewardFlowContainer")

}
