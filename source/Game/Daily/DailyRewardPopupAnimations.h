#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

class DailyRewardPopupAnimations final : public Component {
public:
    // Called whenever PlayButtonAnimation shows the button for the claim.
    Action OnPlayButtonAnimation;

    // Junior appears. Also chooses the clip with which his speech bubble will open.
    void PlayCharacterAnimationAndPrepareBubbleOne();
    void PlayBubbleCloseOpenAnimation();
    // Plays the clip of Junior, the popup's character, that goes with a change of his pose. Doesn't change the pose
    // itself.
    void PlayCharacterSwapAnimation();
    void PlayPopupEnterAnimation();

    void PlayButtonAnimation();
    void PlayButtonHideAnimation();
    // Shows the button. With needToSwapRewards, the days of this week also make room for those of the next.
    void PlayAlreadyRewardedButtonAnimation(bool needToSwapRewards);
    void PlayEndStreakRewardSwapAnimation();

    void PlayMissedDayRibbonAnimation();
    void CrossFadePlayingRibbonAnimation();
    void PlayStreakCountTextAnimation();
    void PlayStreakCountTextWithoutSparksAnimation();

    void ResetCharacterAndButtonAnimations();

    // Plays the clip from its beginning, in place of what plays there; null plays the default clip. With playQueued,
    // clipToQueue follows.
    static void PlayAnimation(const Ref<ClipPlayer> &animComp, const Ref<AnimationClip> &clip, bool playQueued = false,
                              const Ref<AnimationClip> &clipToQueue = {});

    // Adds the clip to the ClipPlayer, which can then play it by its name.
    static void KnowClip(ClipPlayer &player, const Ref<AnimationClip> &clip);

    static void Describe(TypeDescription<DailyRewardPopupAnimations> type);

private:
    Ref<ClipPlayer> characterAnimationComponent;
    Ref<AnimationClip> characterAppearAnim;
    Ref<AnimationClip> characterResetAnim;
    Ref<AnimationClip> characterSwapAnim;

    Ref<ClipPlayer> buttonAnimationComponent;
    Ref<AnimationClip> buttonAnimShow;
    Ref<AnimationClip> buttonAnimIdle;
    Ref<AnimationClip> buttonAnimHide;
    Ref<AnimationClip> buttonAnimReset;

    Ref<ClipPlayer> streakRibbonAnimComponent;
    Ref<AnimationClip> streakRibbonMissedDayAnim;
    Ref<AnimationClip> streakRibbonMissedDayIdleAnim;
    Ref<AnimationClip> streakRibbonIdle;

    Ref<ClipPlayer> textBubbleAnimComponent;
    Ref<AnimationClip> bubbleOpenAnim;
    Ref<AnimationClip> bubbleCloseOpenAnim;

    Ref<ClipPlayer> streakTextAnimComponent;
    Ref<AnimationClip> streakTextClaimReadyAnim;
    Ref<AnimationClip> streakTextMissedDayAnim;

    Ref<ClipPlayer> rewardContainerAnimComponent;
    Ref<AnimationClip> endWeekResetAnim;
    Ref<AnimationClip> endStreakResetAnim;
    Ref<AnimationClip> popupEnterAnim;
};

}
