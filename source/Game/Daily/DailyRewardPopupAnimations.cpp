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
#define FIELD(name) Field<&DailyRewardPopupAnimations::name>(#name)
    type.Base<Component>()
        .FIELD(characterAnimationComponent)
        .FIELD(characterAppearAnim)
        .FIELD(characterResetAnim)
        .FIELD(characterSwapAnim)
        .FIELD(buttonAnimationComponent)
        .FIELD(buttonAnimShow)
        .FIELD(buttonAnimIdle)
        .FIELD(buttonAnimHide)
        .FIELD(buttonAnimReset)
        .FIELD(streakRibbonAnimComponent)
        .FIELD(streakRibbonMissedDayAnim)
        .FIELD(streakRibbonMissedDayIdleAnim)
        .FIELD(streakRibbonIdle)
        .FIELD(textBubbleAnimComponent)
        .FIELD(bubbleOpenAnim)
        .FIELD(bubbleCloseOpenAnim)
        .FIELD(streakTextAnimComponent)
        .FIELD(streakTextClaimReadyAnim)
        .FIELD(streakTextMissedDayAnim)
        .FIELD(rewardContainerAnimComponent)
        .FIELD(endWeekResetAnim)
        .FIELD(endStreakResetAnim)
        .FIELD(popupEnterAnim)
        .Method<&DailyRewardPopupAnimations::PlayStreakCountTextAnimation>("PlayStreakCountTextAnimation")
        .Method<&DailyRewardPopupAnimations::PlayStreakCountTextWithoutSparksAnimation>(
            "PlayStreakCountTextWithoutSparksAnimation");
#undef FIELD
}
DESCRIBED_TYPE(DailyRewardPopupAnimations, "Tarrowby.DailyRewardPopupAnimations")

}
