/*
 * Shows one day of the daily reward calendar and plays its claim. Five Display methods turn a kind
 * of day into a text key and options for style, check and border, and UpdateView applies these
 * part by part. The claim runs as a routine: after the check clip, either a popup opens for a gift
 * box or the single rewards fly, and both ways lead to OnRewardsShown. A Display call has to come
 * before the claim, because it fills the holders and switches on the containers that will fly. The
 * same view can be displayed again as another kind of day, so the parts also undo what an earlier
 * display left.
 */
#include "Game/Daily/DailyRewardDayItemView.h"

#include "Game/Daily/DailyRewardPopupAnimations.h"
#include "Game/Daily/IDailyRewardService.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr float fadeSeconds = 0.25f;

// --- The five kinds of days ---

void DailyRewardDayItemView::DisplayToday(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward,
                                          bool hasToolTipEnabled, bool alreadyClaimed) {
    // Decides whether ShowBorder will start today's clip: a claimed day counts as already played,
    // an open one may play.
    playedClaimAnimation = alreadyClaimed;
    // Leaves a clip that is still running before today's clip starts in the next frame.
    if (!alreadyClaimed && dayElementAnimationComponent->IsPlaying())
        CrossFadeToIdle();
    UpdateView("today", "", rewardInfo, hasDoubleReward, hasToolTipEnabled,
               alreadyClaimed ? RenderStyleOptions::RewardFaded : RenderStyleOptions::Normal,
               alreadyClaimed ? CheckSymbolOptions::ClaimCheck : CheckSymbolOptions::NoCheck,
               BorderOptions::TodayGreen);
}

void DailyRewardDayItemView::DisplayTomorrow(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward,
                                             bool hasToolTipEnabled) {
    UpdateView("tomorrow_text", "", rewardInfo, hasDoubleReward, hasToolTipEnabled, RenderStyleOptions::Normal,
               CheckSymbolOptions::NoCheck, BorderOptions::NoSpecialBorder);
}

void DailyRewardDayItemView::DisplayMissedToday(const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward,
                                                bool hasToolTipEnabled) {
    // Started here because the red case in ShowBorder only sets a colour and plays nothing.
    DailyRewardPopupAnimations::PlayAnimation(dayElementAnimationComponent, aniMissedDay, true, aniMissedDayIdle);
    UpdateView("today", "", rewardInfo, hasDoubleReward, hasToolTipEnabled, RenderStyleOptions::RewardFaded,
               CheckSymbolOptions::MissedCheck, BorderOptions::TodayRed);
}

void DailyRewardDayItemView::DisplayFutureDay(int64_t dayNumber, const DailyRewardRewardInfo &rewardInfo,
                                              bool hasDoubleReward, bool hasToolTipEnabled, bool missedDay) {
    // With missedDay the style is grey, which changes the materials in ShowStyle and the border
    // colour in ShowBorder.
    UpdateView("day", ToText(dayNumber), rewardInfo, hasDoubleReward, hasToolTipEnabled,
               missedDay ? RenderStyleOptions::Grayscale : RenderStyleOptions::Normal, CheckSymbolOptions::NoCheck,
               BorderOptions::NoSpecialBorder);
}

void DailyRewardDayItemView::DisplayPreviousClaimedDay(int64_t dayNumber, const DailyRewardRewardInfo &rewardInfo,
                                                       bool hasDoubleReward) {
    // A past day never gets the tooltip of the double, even if it had a double reward.
    UpdateView("day", ToText(dayNumber), rewardInfo, hasDoubleReward, false, RenderStyleOptions::NormalFaded,
               CheckSymbolOptions::ClaimCheck, BorderOptions::NoSpecialBorder);
}

void DailyRewardDayItemView::UpdateView(std::string_view dayTextArg, const std::string &optionalDayTextArg,
                                        const DailyRewardRewardInfo &rewardInfo, bool hasDoubleReward,
                                        bool hasToolTipEnabled, RenderStyleOptions renderStyleOptions,
                                        CheckSymbolOptions checkSymbolOptions, BorderOptions borderOptions) {
    ShowTexts(dayTextArg, optionalDayTextArg);
    ShowDouble(hasDoubleReward, hasToolTipEnabled);
    // The style has to come before the check: both set the alpha of the rewards, and the check's
    // value must win.
    ShowStyle(renderStyleOptions);
    ShowBorder(borderOptions, renderStyleOptions);
    ShowCheck(checkSymbolOptions);
    ShowRewards(rewardInfo);
}

// --- Parts of the view ---

void DailyRewardDayItemView::ShowTexts(std::string_view dayKey, const std::string &number) {
    // An empty number means that the key is the whole text, such as "today". Otherwise "day" with
    // "5" is split, the word above and the number below. The labels of the other layout are
    // emptied, since they may still hold the text of an earlier display.
    const std::string day = Services::Translation()->Translate(dayKey);
    for (const Ref<Label> &text : fullDayTexts)
        text->SetText(number.empty() ? day : "");
    composedTopDayText->SetText(number.empty() ? "" : day);
    composedBottomDayText->SetText(number);
}

void DailyRewardDayItemView::ShowDouble(bool hasDoubleReward, bool hasToolTipEnabled) {
    doubleRewardIcon->SetActive(false);
    // Stops a badge clip that still waits for its delay from an earlier display. It would
    // otherwise play on a day that no longer has a double, or play twice.
    doubleBadge.Stop();
    if (hasDoubleReward)
        doubleBadge = StartRoutine(WaitForAnimation(openAnimationDelay, aniShow2xBadge));
    // The tooltip is optional, so a view without one stops here.
    if (!dailyDoubleToolTip)
        return;
    dailyDoubleToolTip->SetActive(hasToolTipEnabled);
    toolTipText->SetText(Services::Translation()->Translate(
        "daily_double_tooltip", ServiceRef<IDailyRewardService>()->GetDailyDoubleEndDayIndex()));
}

void DailyRewardDayItemView::ShowStyle(RenderStyleOptions style) {
    const bool isGrey = style == RenderStyleOptions::Grayscale;
    // Two groups fade separately: NormalFaded dims the day's group to 0.5, RewardFaded only the
    // rewards' group. Both are set each time, so an old fade doesn't stay behind.
    dayCanvasGroup->SetAlpha(style == RenderStyleOptions::NormalFaded ? 0.5f : 1);
    rewardCanvasGroup->SetAlpha(style == RenderStyleOptions::RewardFaded ? 0.5f : 1);
    for (const Ref<Label> &text : {composedTopDayText, composedBottomDayText})
        text->SetSharedMaterial((isGrey ? greyTextOutlineMat : defaultOutlineMaterial).Get());
    // The null material takes the grey away again when the view goes back to a normal day.
    for (const Ref<RewardHolderView> &holder : rewardHolderViews)
        holder->SetRewardAndPipMaterial(isGrey ? greyScaleMat.Get() : nullptr);
    giftBoxImage->SetSharedMaterial(isGrey ? greyScaleMat.Get() : nullptr);
    // A greyed day forgets that today's clip was played.
    playedClaimAnimation = playedClaimAnimation && !isGrey;
}

void DailyRewardDayItemView::ShowBorder(BorderOptions border, RenderStyleOptions style) {
    // Both borders follow from the same value, so at most one of them is visible.
    greenBorder->SetActive(border == BorderOptions::TodayGreen);
    redBorder->SetActive(border == BorderOptions::TodayRed);
    switch (border) {
    case BorderOptions::TodayRed:
        return defaultBorder->SetColor(missedBorderColor);
    case BorderOptions::TodayGreen:
        PlayTodayOnce();
        return defaultBorder->SetColor(claimBorderColor);
    case BorderOptions::NoSpecialBorder:
        // An ordinary day returns to idle, since the view may still stand in the pose of a today
        // or missed clip.
        CrossFadeToIdle();
        return defaultBorder->SetColor(style == RenderStyleOptions::Grayscale ? greyBorderColor : baseBorderColor);
    }
}

void DailyRewardDayItemView::PlayTodayOnce() {
    // Sets the mark and tests its old value in one step, so a second call before the next frame
    // can't queue the clip again.
    if (std::exchange(playedClaimAnimation, true))
        return;
    const auto play = [this] { DailyRewardPopupAnimations::PlayAnimation(dayElementAnimationComponent, aniDayToday); };
    // Waits a frame, so the clip starts after the cross-fade that DisplayToday may have begun in
    // this one.
    Services::Async()->OnNextFrame({this, play});
}

void DailyRewardDayItemView::ShowCheck(CheckSymbolOptions check) {
    missedDayIcon->SetActive(check == CheckSymbolOptions::MissedCheck);
    claimedDayIcon->SetActive(check == CheckSymbolOptions::ClaimCheck);
    if (check != CheckSymbolOptions::ClaimCheck)
        return;
    if (claimedDayVFX)
        claimedDayVFX->SetActive(false);
    // Replaces the alpha from ShowStyle: a claimed today goes from 0.5 to 0.75, while a missed
    // one, which returns above, stays at 0.5.
    rewardCanvasGroup->SetAlpha(0.75f);
}

void DailyRewardDayItemView::ShowRewards(const DailyRewardRewardInfo &rewardInfo) {
    const RewardModels rewards(rewardInfo.Rewards().begin(), rewardInfo.Rewards().end());
    if (rewards.empty())
        return;
    // The gift box is for rewards that don't fit: with 3 holders, 3 rewards are shown singly and 4
    // go into the box.
    const bool isGiftBox = rewards.size() > rewardHolderViews.size();
    giftBoxContainerObj->SetActive(isGiftBox);
    rewardsContainerObj->SetActive(!isGiftBox);
    if (isGiftBox)
        return ShowGiftBox(rewards);
    // Puts back containers that a former claim may have left in the middle of their flight, before
    // they are filled again.
    for (const Ref<MinorRewardFlowContainer> &container : minorRewardFlowContainers)
        container->ResetImmediate();
    // With 3 holders and 2 rewards, the third container is switched off and its holder skipped.
    // The claim later looks at this active state to choose which containers fly. There may be
    // fewer containers than holders, hence the separate check.
    for (size_t i = 0; i < rewardHolderViews.size(); ++i) {
        if (i < minorRewardFlowContainers.size())
            minorRewardFlowContainers[i]->Host()->SetActive(i < rewards.size());
        if (i >= rewards.size())
            continue;
        rewardHolderViews[i]->Display();
        rewardHolderViews[i]->UpdateViewData(&rewards[i], true);
    }
}

void DailyRewardDayItemView::ShowGiftBox(const RewardModels &rewards) {
    // Without a sprite for the closed box, the image keeps the one it has.
    if (Sprite *closed =
            rewardContainerProvider->GetContainerClosedSprite(RewardContainerProvider::ContainerTier::Default))
        giftBoxImage->SetSprite(closed);
    // Kept for OnGiftBoxSpriteButton, which fills the tooltip only when the box is tapped. A
    // tooltip still open from before is hidden, as it may list other rewards.
    giftBoxRewards = rewards;
    genericRewardTooltip->HideInstant();
}

// --- Clips ---

void DailyRewardDayItemView::CrossFadeToIdle() {
    // CrossFade is given only the clip's name, so the component has to know the clip beforehand.
    DailyRewardPopupAnimations::KnowClip(*dayElementAnimationComponent, aniDayIdle);
    dayElementAnimationComponent->CrossFade(aniDayIdle->Name(), fadeSeconds);
}

// The clip is taken by value, so the routine holds its own reference during the wait.
Routine DailyRewardDayItemView::WaitForAnimation(float seconds, Ref<AnimationClip> clip) {
    co_await WaitForSeconds(seconds);
    DailyRewardPopupAnimations::KnowClip(*dayElementAnimationComponent, clip);
    // Blended in at full weight without a fade, rather than cross-faded, so the day's own clip
    // isn't faded out for it.
    dayElementAnimationComponent->Blend(clip->Name(), 1, 0);
}

void DailyRewardDayItemView::PlayCheckAndRewardAnimation(Action onComplete) {
    StartRoutine(DoPlayCheckAndRewardAnimation(std::move(onComplete)));
}

Routine DailyRewardDayItemView::DoPlayCheckAndRewardAnimation(Action onComplete) {
    // Stored before the first wait, because the ways out below pass on only OnRewardsShown and not
    // the callback itself.
    onDoPlayCheckAndRewardAnimationComplete.Set(std::move(onComplete));
    DailyRewardPopupAnimations::PlayAnimation(dayElementAnimationComponent, aniDayTodayCheck);
    if (IsGiftBox()) {
        // Lets the check clip finish before the popup opens over it.
        co_await WaitForSeconds(aniDayTodayCheck->Length());
        ShowRewardPopup();
        co_return;
    }
    // Without rewards, no container is active: nothing can fly, and the animation would never end.
    const bool canFly = !minorRewardFlowContainers.empty() && minorRewardFlowContainers.front()->IsActiveAndEnabled();
    if (!canFly) {
        OnRewardsShown();
        co_return;
    }
    // The length of the first container's reset clip serves as the wait for all of them.
    co_await WaitForSeconds(minorRewardFlowContainers.front()->ResetImmediateAnimationClipLength());
    // The player sees the rewards fly, so he need not be told of them again at the next start.
    ServiceRef<IRewardFlowManager>()->RemoveRewards(ServiceRef<IDailyRewardService>()->RewardSource());
    for (const Ref<MinorRewardFlowContainer> &container : minorRewardFlowContainers) {
        // Only the first container reports its end, so three flying containers still complete the
        // claim once. It is known to be active from the check above; the others are tested one by
        // one.
        if (container == minorRewardFlowContainers.front())
            container->PlayRewardAnimation(Delegate(this, &DailyRewardDayItemView::OnRewardsShown));
        else if (container->IsActiveAndEnabled())
            container->PlayRewardAnimation({});
    }
}

// Asks for the rewards by their source, so this path must not call RemoveRewards first, as the
// flying one does. Its completion leads to the same end.
void DailyRewardDayItemView::ShowRewardPopup() {
    RewardShowOptions options;
    options.rewardSetData = rewardSetData;
    options.onComplete = Delegate(this, &DailyRewardDayItemView::OnRewardsShown);
    ServiceRef<IRewardFlowManager>()->ShowPopup({&ServiceRef<IDailyRewardService>()->RewardSource()}, options);
}

// --- Taps ---

void DailyRewardDayItemView::OnToolTipButtonClicked() {
    // Hides the tooltip only until the next display, which sets it again from hasToolTipEnabled.
    if (dailyDoubleToolTip)
        dailyDoubleToolTip->SetActive(false);
}

void DailyRewardDayItemView::OnGiftBoxSpriteButton() {
    // giftBoxRewards isn't cleared when a day shows single rewards, so without this check a tap
    // could list the contents of an earlier box.
    if (!IsGiftBox())
        return;
    // Filled in at each tap, since all days may share one tooltip.
    genericRewardTooltip->UpdateViewData(giftBoxRewards, rewardToolTipTarget.Get(),
                                         RewardHolderView::RewardTextFormat::RewardFormatter, IRewardService::UNSEEDED);
    genericRewardTooltip->Show(true, 2);
}

// The remembered rewards, the routine of the badge and playedClaimAnimation are working state and
// stay out of this list.
void DailyRewardDayItemView::Describe(TypeDescription<DailyRewardDayItemView> type) {
    using Self = DailyRewardDayItemView;
    type.Base<Component>()
        .Fields<&Self::rewardHolderViews, &Self::minorRewardFlowContainers, &Self::dayCanvasGroup,
                &Self::rewardCanvasGroup, &Self::fullDayTexts, &Self::composedTopDayText, &Self::composedBottomDayText,
                &Self::toolTipText, &Self::doubleRewardIcon, &Self::missedDayIcon, &Self::claimedDayIcon,
                &Self::greenBorder, &Self::redBorder, &Self::dailyDoubleToolTip, &Self::defaultBorder,
                &Self::baseBorderColor, &Self::claimBorderColor, &Self::missedBorderColor, &Self::greyBorderColor,
                &Self::dayElementAnimationComponent, &Self::aniDayTodayCheck, &Self::aniDayToday,
                &Self::aniMissedDayIdle, &Self::aniMissedDay, &Self::aniDayIdle, &Self::aniShow2xBadge,
                &Self::defaultOutlineMaterial, &Self::greyTextOutlineMat, &Self::greyScaleMat,
                &Self::giftBoxContainerObj, &Self::giftBoxImage, &Self::rewardContainerProvider,
                &Self::genericRewardTooltip, &Self::rewardToolTipTarget, &Self::rewardsContainerObj,
                &Self::rewardSetData, &Self::claimedDayVFX, &Self::openAnimationDelay>()
        .Methods<&Self::EndAnimEvent, &Self::OnToolTipButtonClicked, &Self::OnGiftBoxSpriteButton>();
}
DESCRIBED_TYPE(DailyRewardDayItemView, "Tarrowby.DailyRewardDayItemView")

}
