#pragma once

#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// One day in the week of daily rewards, with its rewards, or a gift box if there are many. Also animates the claim.
class DailyRewardDayItemView final : public Component {
public:
    enum class RenderStyleOptions : int32_t { Normal, NormalFaded, RewardFaded, Grayscale };
    enum class CheckSymbolOptions : int32_t { NoCheck, ClaimCheck, MissedCheck };
    enum class BorderOptions : int32_t { NoSpecialBorder, TodayGreen, TodayRed };

    void DisplayToday(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward, bool hasToolTipEnabled,
                      bool alreadyClaimed);
    void DisplayTomorrow(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward, bool hasToolTipEnabled);
    void DisplayMissedToday(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward, bool hasToolTipEnabled);
    // missedDay greys the day out, since the player has missed an earlier one.
    void DisplayFutureDay(int64_t dayNumber, const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward,
                          bool hasToolTipEnabled, bool missedDay);
    void DisplayPreviousClaimedDay(int64_t dayNumber, const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward);
    // The texts are keys of translations. The second one may also be the day's number.
    void UpdateView(std::string_view dayTextArg, const std::string &optionalDayTextArg,
                    const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward, bool hasToolTipEnabled,
                    RenderStyleOptions renderStyleOptions, CheckSymbolOptions checkSymbolOptions,
                    BorderOptions borderOptions);

    // The callback comes once the player has seen what he got.
    void PlayCheckAndRewardAnimation(Action onComplete);
    Routine DoPlayCheckAndRewardAnimation(Action onComplete);

    // Called by its clips and buttons.
    void EndAnimEvent() { OnAnimEnd.Raise(); }
    void OnToolTipButtonClicked();
    void OnGiftBoxSpriteButton();

    Signal<DailyRewardDayItemView> OnAnimEnd;

    static void Describe(TypeDescription<DailyRewardDayItemView> type);

private:
    bool IsGiftBox() const { return giftBoxContainerObj->IsActiveSelf(); }
    void ShowTexts(std::string_view dayKey, const std::string &number);
    void ShowDouble(bool hasDoubleReward, bool hasToolTipEnabled);
    void ShowStyle(RenderStyleOptions style);
    void ShowBorder(BorderOptions border, RenderStyleOptions style);
    void ShowCheck(CheckSymbolOptions check);
    void ShowRewards(const DailyRewardRewardInfo &rewardInfo);
    void ShowGiftBox(const Norvex::RewardModels &rewards);

    void CrossFadeToIdle();
    void PlayTodayOnce();
    // Waits for the given time, then plays the clip without stopping those that are already playing.
    Routine WaitForAnimation(float seconds, Ref<AnimationClip> clip);
    void ShowRewardPopup();
    void OnRewardsShown() { onDoPlayCheckAndRewardAnimationComplete.Invoke(); }

    std::vector<Ref<RewardHolderView>> rewardHolderViews;
    // One for each of rewardHolderViews.
    std::vector<Ref<MinorRewardFlowContainer>> minorRewardFlowContainers;
    Ref<CanvasGroup> dayCanvasGroup;
    Ref<CanvasGroup> rewardCanvasGroup;
    // Labels for a day without a number, such as "Today". The composed ones are for days such as "Day 3".
    std::vector<Ref<Label>> fullDayTexts;
    Ref<Label> composedTopDayText;
    Ref<Label> composedBottomDayText;
    Ref<Label> toolTipText;
    Ref<SceneObject> doubleRewardIcon;
    Ref<SceneObject> missedDayIcon;
    Ref<SceneObject> claimedDayIcon;
    Ref<SceneObject> greenBorder;
    Ref<SceneObject> redBorder;
    Ref<SceneObject> dailyDoubleToolTip;
    Ref<Image> defaultBorder;
    Color32 baseBorderColor, claimBorderColor, missedBorderColor, greyBorderColor;

    Ref<ClipPlayer> dayElementAnimationComponent;
    Ref<AnimationClip> aniDayTodayCheck;
    Ref<AnimationClip> aniDayToday;
    Ref<AnimationClip> aniMissedDayIdle;
    Ref<AnimationClip> aniMissedDay;
    Ref<AnimationClip> aniDayIdle;
    Ref<AnimationClip> aniShow2xBadge;
    Ref<Material> defaultOutlineMaterial;
    Ref<Material> greyTextOutlineMat;
    Ref<Material> greyScaleMat;

    Ref<SceneObject> giftBoxContainerObj;
    Ref<Image> giftBoxImage;
    Ref<RewardContainerProvider> rewardContainerProvider;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<SceneObject> rewardsContainerObj;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData = std::make_shared<Norvex::RewardSetData>();
    Ref<SceneObject> claimedDayVFX;
    // In seconds.
    float openAnimationDelay = 1;

    Norvex::OneShotAction<> onDoPlayCheckAndRewardAnimationComplete;
    bool playedClaimAnimation = false;
    Norvex::RewardModels giftBoxRewards;
    Routine doubleBadge;
};

}
