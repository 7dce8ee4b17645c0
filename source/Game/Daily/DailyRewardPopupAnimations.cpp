#include "Game/Daily/DailyRewardPopupAnimations.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void DailyRewardPopupAnimations::KnowClip(ClipPlayer &player, const Ref<AnimationClip> &clip) {
    if (!player.State(clip->Name()))
        player.AddClip(clip.Get());
}

void DailyRewardPopupAnimations::PlayAnimation(const Ref<ClipPlayer> &animComp, const Ref<AnimationClip> &clip,
                                               bool playQueued, const Ref<AnimationClip> &clipToQueue) {
    ClipPlayer &player = *animComp;
    player.Stop();
    if (clip) {
        KnowClip(player, clip);
        player.SetDefaultClip(clip.Get());
    }
    player.Play();
    if (!playQueued || !clipToQueue)
        return;
    KnowClip(player, clipToQueue);
    player.PlayQueued(clipToQueue->Name());
}

void DailyRewardPopupAnimations::PlayCharacterAnimationAndPrepareBubbleOne() {
    PlayAnimation(characterAnimationComponent, characterAppearAnim);
    textBubbleAnimComponent->SetDefaultClip(bubbleOpenAnim.Get());
}

void DailyRewardPopupAnimations::PlayBubbleCloseOpenAnimation() {
    PlayAnimation(textBubbleAnimComponent, bubbleCloseOpenAnim);
}

void DailyRewardPopupAnimations::PlayCharacterSwapAnimation() {
    PlayAnimation(characterAnimationComponent, characterSwapAnim);
}

void DailyRewardPopupAnimations::PlayPopupEnterAnimation() {
    PlayAnimation(rewardContainerAnimComponent, popupEnterAnim);
}

void DailyRewardPopupAnimations::PlayButtonAnimation() {
    PlayAnimation(buttonAnimationComponent, buttonAnimShow, true, buttonAnimIdle);
    OnPlayButtonAnimation();
}

void DailyRewardPopupAnimations::PlayButtonHideAnimation() { PlayAnimation(buttonAnimationComponent, buttonAnimHide); }

void DailyRewardPopupAnimations::PlayAlreadyRewardedButtonAnimation(bool needToSwapRewards) {
    PlayAnimation(buttonAnimationComponent, buttonAnimShow);
    if (needToSwapRewards)
        PlayAnimation(rewardContainerAnimComponent, endWeekResetAnim);
}

void DailyRewardPopupAnimations::PlayEndStreakRewardSwapAnimation() {
    PlayAnimation(rewardContainerAnimComponent, endStreakResetAnim);
}

void DailyRewardPopupAnimations::PlayMissedDayRibbonAnimation() {
    PlayAnimation(streakRibbonAnimComponent, streakRibbonMissedDayAnim, true, streakRibbonMissedDayIdleAnim);
}

void DailyRewardPopupAnimations::CrossFadePlayingRibbonAnimation() {
    static constexpr float fadeSeconds = 0.15f;
    if (!streakRibbonAnimComponent->IsPlaying())
        return;
    KnowClip(*streakRibbonAnimComponent, streakRibbonIdle);
    streakRibbonAnimComponent->CrossFade(streakRibbonIdle->Name(), fadeSeconds);
}

void DailyRewardPopupAnimations::PlayStreakCountTextAnimation() {
    PlayAnimation(streakTextAnimComponent, streakTextClaimReadyAnim);
}

void DailyRewardPopupAnimations::PlayStreakCountTextWithoutSparksAnimation() {
    PlayAnimation(streakTextAnimComponent, streakTextMissedDayAnim);
}

void DailyRewardPopupAnimations::ResetCharacterAndButtonAnimations() {
    PlayAnimation(characterAnimationComponent, characterResetAnim);
    PlayAnimation(buttonAnimationComponent, buttonAnimReset);
}

void DailyRewardPopupAnimations::Describe(TypeDescription<DailyRewardPopupAnimations> type) {
    using Self = DailyRewardPopupAnimations;
    type.Base<Component>()
        .Fields<&Self::characterAnimationComponent, &Self::characterAppearAnim, &Self::characterResetAnim,
                &Self::characterSwapAnim, &Self::buttonAnimationComponent, &Self::buttonAnimShow, &Self::buttonAnimIdle,
                &Self::buttonAnimHide, &Self::buttonAnimReset, &Self::streakRibbonAnimComponent,
                &Self::streakRibbonMissedDayAnim, &Self::streakRibbonMissedDayIdleAnim, &Self::streakRibbonIdle,
                &Self::textBubbleAnimComponent, &Self::bubbleOpenAnim, &Self::bubbleCloseOpenAnim,
                &Self::streakTextAnimComponent, &Self::streakTextClaimReadyAnim, &Self::streakTextMissedDayAnim,
                &Self::rewardContainerAnimComponent, &Self::endWeekResetAnim, &Self::endStreakResetAnim,
                &Self::popupEnterAnim>()
        .Methods<&Self::PlayStreakCountTextAnimation, &Self::PlayStreakCountTextWithoutSparksAnimation>();
}
DESCRIBED_TYPE(DailyRewardPopupAnimations, "Tarrowby.DailyRewardPopupAnimations")

}
