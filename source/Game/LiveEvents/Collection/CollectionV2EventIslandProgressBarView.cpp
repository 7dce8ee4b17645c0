/*
 * Plays a level's progress on the map's bar, driven by calls from the controller and by events of
 * the fill animation. The Setup functions store data, and the Display functions store a callback
 * and set animator parameters; the fill's events then update the bar and run the stored callback.
 * When a tier is full, the fill pauses while the reward is shown on the bar or in a popup, and
 * resumes afterwards. The event model supplies the rewards' source and seed, with fallbacks if it
 * is gone.
 */
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarView.h"

#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

using Self = CollectionV2EventIslandProgressBarView;

// The first two are triggers that start a collection. BarFull is a bool and keeps its value until
// it is set again.
static constexpr NameHash AnimCollectNoModifier("Collect_NoModifier");
static constexpr NameHash AnimCollectModifier("Collect_Modifier");
static constexpr NameHash AnimBarFull("BarFull");

static void LogStep(std::string_view step) {
    Services::GetLogger<Self>().Debug("[CollectionV2EventIslandProgressBarView]{0}", step);
}

// --- Binding ---

void CollectionV2EventIslandProgressBarView::Bind() {
    // Drops earlier subscriptions first, so that binding twice doesn't make every event arrive
    // twice.
    Unbind();
    CollectionV2ProgressBarFillAnimation &fill = *collectionV2ProgressBarFillAnimation;
    fill.UpdateProgressBarSprite.Add(Delegate(this, &Self::OnUpdateProgressBarSprite));
    fill.UpdateProgressBarValues.Add(Delegate(this, &Self::OnUpdateProgressBarValues));
    fill.UpdateProgressBarProgress.Add(Delegate(this, &Self::OnUpdateProgressBarProgress));
    fill.ProgressBarAnimationOver.Add(Delegate(this, &Self::OnProgressBarAnimationOver));
    fill.RewardCollectionAnimationOver.Add(Delegate(this, &Self::OnRewardCollectionAnimationOver));
    fill.PlayOnlyBarProgressOnceOver.Add(Delegate(this, &Self::OnPlayOnlyBarProgressOnceOver));
    fill.OnProgressBarFull.Add(Delegate(this, &Self::OnProgressBarFull));
    handlers.Add<ScrollToStoreEvent>(this, &Self::OnHandleScrollToStoreEvent);
    handlers.Add<ScrollToHomeEvent>(this, &Self::OnHandleScrollToHomeEvent);
    const ServiceRef<IEventModelManager> events;
    // Stays null if there is no event of this type. RewardSource and GetRewardFlowDatas both allow
    // for that.
    gemModel = events ? events->GetFirstEventByType<CollectionV2GemModel>() : nullptr;
}

void CollectionV2EventIslandProgressBarView::Unbind() {
    // This list has to mirror the one in Bind, with the same object and method in each delegate. A
    // listener left out here would still be called after unbinding.
    CollectionV2ProgressBarFillAnimation &fill = *collectionV2ProgressBarFillAnimation;
    fill.UpdateProgressBarSprite.Remove(Delegate(this, &Self::OnUpdateProgressBarSprite));
    fill.UpdateProgressBarValues.Remove(Delegate(this, &Self::OnUpdateProgressBarValues));
    fill.UpdateProgressBarProgress.Remove(Delegate(this, &Self::OnUpdateProgressBarProgress));
    fill.ProgressBarAnimationOver.Remove(Delegate(this, &Self::OnProgressBarAnimationOver));
    fill.RewardCollectionAnimationOver.Remove(Delegate(this, &Self::OnRewardCollectionAnimationOver));
    fill.PlayOnlyBarProgressOnceOver.Remove(Delegate(this, &Self::OnPlayOnlyBarProgressOnceOver));
    fill.OnProgressBarFull.Remove(Delegate(this, &Self::OnProgressBarFull));
    handlers.Remove();
}

void CollectionV2EventIslandProgressBarView::OnUpdateProgressBarSprite(Sprite *sprite,
                                                                       const RewardHolderView::ViewData &reward) {
    collectionV2EventProgressBarView->SetTargetObjectAndRewardData(sprite, reward);
}
void CollectionV2EventIslandProgressBarView::OnUpdateProgressBarValues(int32_t current, int32_t total) {
    collectionV2EventProgressBarView->SetProgressText(current, total);
}
void CollectionV2EventIslandProgressBarView::OnUpdateProgressBarProgress(float progress) {
    collectionV2EventProgressBarView->SetProgressValue(progress);
}

// --- Called by the controller ---

void CollectionV2EventIslandProgressBarView::DisplayProgressBar(
    const CollectionV2EventProgressBarView::ViewData &viewData) {
    LogStep("[DisplayProgressBar] Call");
    collectionV2EventProgressBarView->FullyUpdateViewData(viewData);
}

static Self::CollectAnimationData FillOf(const Self::CollectedTierViewData &tier) {
    // The three numbers are passed by position and share a type, so the compiler wouldn't notice a
    // swap. Their order is previous, new, target.
    return {tier.CollectedItemSprite, tier.RewardViewData, tier.PreviousValue, tier.NewValue, tier.TargetValue};
}

void CollectionV2EventIslandProgressBarView::SetupCollectedObjectsAnimationData(
    int32_t collectedAmount, const std::vector<CollectedTierViewData> &list) {
    LogStep("[SetupCollectedObjectsAnimationData]");
    // One icon stands for the whole level, taken from the first tier. An empty list keeps the old
    // icon, while the amount and the fills are still replaced.
    if (!list.empty())
        collectedTargetObjectImage->SetSprite(list.front().CollectedItemSprite.Get());
    collectedTargetObjectAmountText->SetText(ToText(collectedAmount));
    std::vector<CollectAnimationData> fills;
    std::ranges::transform(list, std::back_inserter(fills), FillOf);
    collectionV2ProgressBarFillAnimation->SetUpCollectAnimationData(std::move(fills));
}

void CollectionV2EventIslandProgressBarView::DisplayCollectedItem(bool hasBonus, Action animationOverCallback) {
    LogStep("[DisplayCollectedItem] Call");
    // Stored before the trigger is set, so that it is in place when the fill reports its end to
    // OnProgressBarAnimationOver.
    collectAnimationOverCallback = std::move(animationOverCallback);
    // DisplayRewardCollection sets this to true, so it has to be cleared before the next
    // collection starts.
    animator->SetBool(AnimBarFull, false);
    animator->SetTrigger(hasBonus ? AnimCollectModifier : AnimCollectNoModifier);
}

void CollectionV2EventIslandProgressBarView::SetupCollectedRewardItemAnimationData(
    const CollectedRewardItemAnimationData &data, const RewardOverflowAnimationData &overflowData) {
    LogStep("[SetupCollectedRewardItemAnimationData] Call");
    // Kept until a reward has been shown on the bar; OnMinorRewardFlowOver then displays it.
    nextProgressBarViewDataAfterCollectRewards = data.NextTierProgressBarViewData;
    // Cleared first, because a level without overflow would otherwise replay that of an earlier
    // one.
    nonRewardedOverFlowAnimationDataAfterCollectedRewards.reset();
    if (overflowData)
        nonRewardedOverFlowAnimationDataAfterCollectedRewards = FillOf(*overflowData);
}

void CollectionV2EventIslandProgressBarView::DisplayRewardCollection(Action animationOverCallback) {
    LogStep("[DisplayRewardCollection] Call");
    // With overflow the end comes in two stages: the reward animation leads to PlayOverflow, and
    // the caller hears back once the extra fill is over. If a level fills a tier of 10 and brings
    // 3 more pieces, the reward comes first and the bar then moves from 0 to 3. Without overflow,
    // the caller's callback follows the reward directly.
    if (nonRewardedOverFlowAnimationDataAfterCollectedRewards) {
        rewardAnimationOverCallback = Delegate(this, &Self::PlayOverflow);
        progressAfterRewardAnimationOverCallback = std::move(animationOverCallback);
    } else {
        rewardAnimationOverCallback = std::move(animationOverCallback);
        progressAfterRewardAnimationOverCallback = {};
    }
    animator->SetBool(AnimBarFull, true);
}

void CollectionV2EventIslandProgressBarView::PlayOverflow() {
    // Cleared so that another end of a reward animation can't start the overflow again. This is
    // possible while the callback runs, because OnRewardCollectionAnimationOver calls a copy of
    // it. The optional read below has a value, as DisplayRewardCollection chooses this method just
    // in that case.
    rewardAnimationOverCallback = {};
    collectionV2ProgressBarFillAnimation->PlayOnlyBarProgressOnce(
        *nonRewardedOverFlowAnimationDataAfterCollectedRewards);
}

// --- Rewards ---

void CollectionV2EventIslandProgressBarView::OnProgressBarFull(const CollectionV2CollectedStuffTierInfo &tierInfo) {
    // While the store is in view, the reward isn't shown here and the fill isn't paused.
    if (!isOnIslandHomePage)
        return;
    // Each path below has to lead to OnMinorRewardFlowOver or OnMajorRewardFlowComplete, which
    // lift the pause. A path that reached neither would leave the bar standing still.
    TogglePauseProgressBarFill(true);
    // A box gets its popup if no other popup is open. Otherwise it is shown on the bar like a
    // single item.
    if (!tierInfo.IsRewardBundle() || Services::Popup()->Showing())
        PlayMinorRewardFlow(tierInfo);
    else
        PlayMajorRewardFlow(tierInfo);
}

void CollectionV2EventIslandProgressBarView::PlayMinorRewardFlow(const CollectionV2CollectedStuffTierInfo &tierInfo) {
    // The rewards are shown nowhere else, so they count as seen after this animation.
    const auto end = [this, tell = RewardFlowDataUtil::WhenSeen(GetRewardFlowDatas(tierInfo), RewardSource())] {
        tell();
        OnMinorRewardFlowOver();
    };
    minorRewardFlow->PlayRewardAnimation({this, end});
}

void CollectionV2EventIslandProgressBarView::OnMinorRewardFlowOver() {
    // The next tier's data and the reset of the reward animation come before the fill resumes, so
    // that its further updates start from the new state.
    DisplayProgressBar(nextProgressBarViewDataAfterCollectRewards);
    PlayAnimatorRewardReset();
    TogglePauseProgressBarFill(false);
}

void CollectionV2EventIslandProgressBarView::PlayMajorRewardFlow(const CollectionV2CollectedStuffTierInfo &tierInfo) {
    const ServiceRef<IRewardFlowManager> flow;
    const std::shared_ptr<UnifiedRewardPopupConfig> config = flow->NewDefaultRewardPopupConfig();
    // Drawn once and used twice, so the rewards reported as seen are the ones in the popup.
    const auto shown = GetRewardFlowDatas(tierInfo);
    config->SetRewards(shown);
    // Closing the popup reports the rewards as seen and lifts the pause set in OnProgressBarFull.
    config->closeActions = {RewardFlowDataUtil::WhenSeen(shown, RewardSource()),
                            Delegate(this, &Self::OnMajorRewardFlowComplete)};
    // Has to come before the set data is handed to the popup's config.
    SetupChestSprite(tierInfo.TierIndex);
    flow->SetPopupRewardSetData(*config, {&RewardSource()}, rewardSetData);
    // A popup that wasn't displayed won't be closed by the player either, so the fill is resumed
    // here. The rewards aren't reported as seen in this case.
    if (!Services::Popup()->DisplayImmediate(config))
        OnMajorRewardFlowComplete();
}

IRewardSource &CollectionV2EventIslandProgressBarView::RewardSource() {
    IRewardSource *source = gemModel ? gemModel->RewardSource() : nullptr;
    // The fallback is a member, so the reference stays valid as long as the view does.
    return source ? *source : BackupRewardSource;
}

// The rewards that were granted. Random ones are drawn again with the same seed.
std::vector<std::shared_ptr<RewardFlowData>>
CollectionV2EventIslandProgressBarView::GetRewardFlowDatas(const CollectionV2CollectedStuffTierInfo &tierInfo) {
    RewardModels rewards;
    for (const auto &[id, amount] : tierInfo.RewardItemAmountByItemId)
        rewards.emplace_back(id, amount);
    // The seed belongs to the tier's reward id, so the same tier repeats the same draw. Without
    // the event there is no seed to repeat it with.
    const int32_t seed = gemModel ? gemModel->RewardSeed({tierInfo.TierRewardId}) : IRewardService::UNSEEDED;
    std::vector<std::shared_ptr<RewardFlowData>> shown;
    // Each expanded reward is copied into a model of its own, which outlives the list in this
    // loop.
    for (const RewardModel &reward :
         NestedPayoutUtil::ExpandRewards(rewards, seed, true, std::string(FallbackRewardContexts::COLLECTIONS)))
        shown.push_back(std::make_shared<RewardFlowData>(std::make_shared<RewardModel>(reward), &RewardSource()));
    return shown;
}

std::optional<int32_t> CollectionV2EventIslandProgressBarView::TryGetTierChestOrdinal(int32_t tier) const {
    // Searches the view's own map in the manner of CollectionV2Data::ChestOrdinalOf. Until
    // SetUpTierChestKeyMap has been called, the map is empty and the result is nullopt.
    const auto found = std::ranges::find(TierChestOrdinalMap, tier, &TierChestOrdinal::Tier);
    return found == TierChestOrdinalMap.end() ? std::nullopt : std::optional(found->ChestOrdinal);
}

void CollectionV2EventIslandProgressBarView::SetupChestSprite(int32_t tier) {
    // The same set data serves every popup. Without this, a tier that has no chest of its own
    // would show the one of the tier before it.
    rewardSetData->containerClosedSprite = rewardSetData->containerOpenSprite = nullptr;
    if (const std::optional<int32_t> ordinal = TryGetTierChestOrdinal(tier))
        rewardContainerProvider->SetContainerSpritesOrdinal(*rewardSetData, *ordinal);
}

// --- The animator ---

void CollectionV2EventIslandProgressBarView::PlayAnimatorRewardReset() {
    minorRewardFlow->PlayRewardResetAnimation({});
}

void CollectionV2EventIslandProgressBarView::ResetAnimator() {
    animator->Rebind();
    // A trigger that was set but not yet used would start its animation again right after the
    // reset.
    for (const AnimatorParameter &parameter : animator->Parameters())
        if (parameter.type == AnimatorParameterType::Trigger)
            animator->ResetTrigger(parameter.name);
    animator->SetBool(AnimBarFull, false);
    animator->Play(DEFAULT_IDLE_ANIMATION_STATE);
    // Advancing by zero applies the idle state now instead of with the next update.
    animator->Advance(0);
}

void CollectionV2EventIslandProgressBarView::ResetProgressBarAnimationAndAnimator() {
    // The fill may be paused for a reward at this moment, so it is also unpaused; otherwise the
    // next animation would begin halted.
    collectionV2ProgressBarFillAnimation->CancelTweenAndUnpause();
    ResetAnimator();
}

void CollectionV2EventIslandProgressBarView::StartTweenSingleMotionGroupTween(int32_t index) {
    motionController->ResetMotionGroupsTweenModifier();
    motionController->TweenSingleMotionGroup(index);
}

void CollectionV2EventIslandProgressBarView::Describe(TypeDescription<CollectionV2EventIslandProgressBarView> type) {
    type.Base<Component>()
        .Fields<&Self::animator, &Self::collectedTargetObjectImage, &Self::collectedTargetObjectAmountText,
                &Self::collectionV2EventProgressBarView, &Self::collectionV2ProgressBarFillAnimation,
                &Self::minorRewardFlow, &Self::rewardSetData, &Self::rewardContainerProvider, &Self::motionController>()
        .Methods<&Self::StartTweenSingleMotionGroupTween>();
}
DESCRIBED_TYPE(CollectionV2EventIslandProgressBarView, "Tarrowby.CollectionV2EventIslandProgressBarView")

}
