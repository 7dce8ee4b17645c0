/*
 * Runs a collection's bar on the map, from requesting its data to claiming the rewards and playing
 * the view's animations. OnShow requests the data, and its arrival sets animationSetupDone, for
 * which the routine started by TryPlayAnimation waits. Rewards are claimed before the animation
 * that shows them, and each animation starts the next through a callback. Every presentation ends
 * in EndPresentation, which informs the event and the map. If the map goes on early or the bar is
 * dismissed while presenting, the rewards are left to a popup. The definition at the end decides
 * whether there is a bar and creates its controller.
 */
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarViewController.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/LiveEvents/Collection/CollectionEventV2Popups.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

using BarController = CollectionV2EventIslandProgressBarViewController;

void CollectionV2EventIslandProgressBarViewController::Initialize() {
    // EventModel must be set before this runs. The config is made once and shown again at each
    // click on the bar.
    collectionEventV2PopupConfig = std::make_shared<CollectionEventV2PopupConfig>();
    collectionEventV2PopupConfig->ID = EventModel->Id();
    collectionV2ViewDataBuilder = std::make_unique<Builder>(EventModel->ClosedChestTierMap());
    View->SetUpTierChestKeyMap(EventModel->GetGemEventData<CollectionV2Data>().TierChestMap);
}

void CollectionV2EventIslandProgressBarViewController::ShowCollectionV2Popup() {
    Services::Popup()->DisplayImmediate(collectionEventV2PopupConfig);
}

void CollectionV2EventIslandProgressBarViewController::OnShow() {
    // Left true from an earlier showing, the flag would let WaitAndPlayAnimations start before the
    // new data is there.
    animationSetupDone = false;
    // A second OnShow without an OnDismiss would otherwise subscribe twice.
    handlers.Remove();
    handlers.Add<SkipToWaitForInputStateComplete>(this, &BarController::HandleSyncProgressBar);
    handlers.Add<ScrollToStoreEvent>(this, &BarController::HandleSyncProgressBar);
    InternalDisplayProgressBar();
}

void CollectionV2EventIslandProgressBarViewController::OnDismiss() {
    // Data that arrives after the dismissal must not reach the view any more.
    ForgetFutureData();
    // An animation that hasn't been played yet has to be set up again at the next showing.
    animationSetupDone = false;
    handlers.Remove();
    if (View) {
        View->Dispose();
        if (isPresenting)
            View->ResetProgressBarAnimationAndAnimator();
    }
    // Ends the animation here. Nothing else would, and the bar would stay occupied.
    if (isPresenting) {
        // Also clears isPresenting, so it comes after the view's reset, which depends on it. A
        // claim still under way then finds it false in CollectRewardsSuccess and leaves its
        // rewards to a popup as well.
        EndPresentation();
        LeaveRewardsToPopup();
    }
}

void CollectionV2EventIslandProgressBarViewController::ForgetFutureData() {
    // Null until the first request. The request itself goes on; it just has nobody left to tell.
    if (progressBarFutureData)
        progressBarFutureData->ClearListeners();
}

// --- Display ---

void CollectionV2EventIslandProgressBarViewController::Display(Builder::BarData bar) {
    // The bar is taken by value because the click handler is added to it here. Data that reaches
    // the view by another way has to bring its own handler, as in SetUpRewards.
    bar.OnClick = Delegate(this, &BarController::ShowCollectionV2Popup);
    if (View)
        View->DisplayProgressBar(bar);
}

void CollectionV2EventIslandProgressBarViewController::InternalDisplayProgressBar() {
    // A late answer to an earlier request would otherwise overwrite the newer display.
    ForgetFutureData();
    // Without a pending animation the bar shows its current state. With one, it is prepared either
    // for full tiers and their rewards or just for new pieces.
    if (!EventModel->CanDisplayProgressBarAnimation())
        DisplayProgressBarWithoutAnimations();
    else if (HasRewardsToBeCollectedFromLastMatch())
        DisplayAndSetupWithRewardsToBeClaimed();
    else
        DisplayAndSetupWithoutRewardsToBeClaimed();
    // Passed on without waiting for the requests above, which may be answered later.
    View->SetCollectTierInfos(EventModel->LastCollectedStuff().CollectedStuffTierInfos);
}

void CollectionV2EventIslandProgressBarViewController::DisplayProgressBarWithoutAnimations() {
    progressBarFutureData = collectionV2ViewDataBuilder->GetFutureIslandProgressBarData(*EventModel);
    progressBarFutureData->WithValue(
        {this, [this](const Builder::IslandProgressBarData &island) { Display(island.ViewData); }});
}

void CollectionV2EventIslandProgressBarViewController::DisplayAndSetupWithoutRewardsToBeClaimed() {
    progressBarFutureData = collectionV2ViewDataBuilder->GetFutureIslandProgressBarDataForCollectAnimation(*EventModel);
    progressBarFutureData->WithValue({this, [this](const Builder::IslandProgressBarData &island) {
                                          Display(island.ViewData);
                                          // Without new pieces the flag stays false, so a waiting
                                          // routine doesn't play anything.
                                          if (!View || !island.HasCollectedTargetObjects)
                                              return;
                                          View->SetupCollectedObjectsAnimationData(
                                              island.CollectViewData.CollectedAmount,
                                              island.CollectViewData.CollectAnimationViewDataList);
                                          // Comes last, since WaitAndPlayAnimations takes it as a
                                          // sign that the view has all its data.
                                          animationSetupDone = true;
                                      }});
}

void CollectionV2EventIslandProgressBarViewController::DisplayAndSetupWithRewardsToBeClaimed() {
    progressBarFutureData = collectionV2ViewDataBuilder->GetFutureIslandProgressBarDataForRewardCollection(*EventModel);
    // The animation needs both answers. The listeners are nested, so SetUpRewards runs once the
    // bar's data and the rewards are there, whichever is ready first.
    const auto rewards = collectionV2ViewDataBuilder->GetCollectedRewardItemAnimationData(*EventModel);
    // Ignores the rewards if another request has replaced this one meanwhile.
    progressBarFutureData->WithValue(
        {this,
         [this, rewards, request = std::weak_ptr(progressBarFutureData)](const Builder::IslandProgressBarData &island) {
             // ForgetFutureData can't clear this inner listener, which belongs to the other
             // future, hence the comparison of requests. The request is held weakly because the
             // outer listener is stored in the very future it refers to and would otherwise keep
             // it alive. The island's data is copied, as the reference may not last until the
             // rewards arrive.
             rewards->WithValue({this, [this, island, request](const Builder::CollectedRewards &collected) {
                                     if (request.lock() == progressBarFutureData)
                                         SetUpRewards(island, collected);
                                 }});
         }});
}

void CollectionV2EventIslandProgressBarViewController::SetUpRewards(const Builder::IslandProgressBarData &island,
                                                                    const Builder::CollectedRewards &collected) {
    Display(island.ViewData);
    if (!View || !island.HasCollectedTargetObjects)
        return;
    Builder::CollectedRewards rewards = collected;
    // The view displays this data by itself after a reward, bypassing Display, so the click
    // handler is added here.
    rewards.NextTierProgressBarViewData.OnClick = Delegate(this, &BarController::ShowCollectionV2Popup);
    View->SetupCollectedObjectsAnimationData(island.CollectViewData.CollectedAmount,
                                             island.CollectViewData.CollectAnimationViewDataList);
    View->SetupCollectedRewardItemAnimationData(rewards, island.CollectViewData.NonRewardedOverFlowViewData);
    animationSetupDone = true;
}

// --- Animations ---

bool CollectionV2EventIslandProgressBarViewController::TryPlayAnimation() {
    // An event that has ended has no bar any more, so the map would wait for its animation forever.
    if (!EventModel || !EventModel->IsActive() || !EventModel->CanDisplayProgressBarAnimation())
        return false;
    // Replaces a routine that is still waiting, so that two can't play the same animation.
    playRoutine.Stop();
    playRoutine = Services::Async()->StartRoutine(WaitAndPlayAnimations());
    // True makes the map wait for DisplayProgressBarAnimationDone, which EndPresentation sends.
    return true;
}

Routine CollectionV2EventIslandProgressBarViewController::WaitAndPlayAnimations() {
    // Checks again each frame, as the data may arrive late and the event may go away meanwhile.
    // After a dismissal the flag is false, so the routine keeps waiting for the next showing.
    while (!animationSetupDone || !EventModel || !EventModel->CanDisplayProgressBarAnimation())
        co_await NextFrame();
    PlayAnimations();
}

void CollectionV2EventIslandProgressBarViewController::PlayAnimations() {
    // Set before the claim, because CollectRewards can succeed within the call and
    // CollectRewardsSuccess reads this flag.
    isPresenting = true;
    // If the claim fails, AnimationComplete follows at once: the map is released and the bar shows
    // its state without animation.
    if (HasRewardsToBeCollectedFromLastMatch())
        CollectRewards(Delegate(this, &BarController::CollectRewardsSuccess),
                       Delegate(this, &BarController::AnimationComplete));
    else
        View->DisplayCollectedItem(false, Delegate(this, &BarController::AnimationComplete));
}

void CollectionV2EventIslandProgressBarViewController::CollectRewardsSuccess(const ClaimedIds &ids) {
    // If the presentation was cut short meanwhile, a popup shows the rewards.
    if (!isPresenting)
        return CollectRewardsFromSyncSuccess(ids);
    // The pieces come first and the rewards second. By now the rewards are claimed, so cutting the
    // animation short doesn't undo that.
    View->DisplayCollectedItem(false, Delegate(this, &BarController::PlayRewardAnimationAfterCollectSuccess));
}

void CollectionV2EventIslandProgressBarViewController::PlayRewardAnimationAfterCollectSuccess() {
    View->DisplayRewardCollection(Delegate(this, &BarController::AnimationComplete));
}

// Displays the bar again, since after a restart of the game the animation may show less progress than there is.
void CollectionV2EventIslandProgressBarViewController::AnimationComplete() {
    // Comes before the check below, so that the map is released even if the view or the event is
    // gone.
    EndPresentation();
    if (!View || !EventModel)
        return;
    ForgetFutureData();
    DisplayProgressBarWithoutAnimations();
}

void CollectionV2EventIslandProgressBarViewController::EndPresentation() {
    // Also reached from HandleSyncProgressBar when nothing was playing, so the pending animation
    // then counts as played too.
    if (EventModel)
        EventModel->PendingAnimationWasPlayed();
    // Cleared before the event goes out. If a listener dismisses the bar in response, OnDismiss
    // doesn't end the presentation a second time.
    isPresenting = false;
    Services::Event()->Dispatch<DisplayProgressBarAnimationDone>();
}

void CollectionV2EventIslandProgressBarViewController::CollectRewards(Delegate<void(const ClaimedIds &ids)> success,
                                                                      Action fail) {
    // A call during a running claim gets neither callback. If the map goes on while PlayAnimations
    // is claiming, the first claim still answers, and CollectRewardsSuccess then takes the path
    // without animation.
    if (collectingRewards || !EventModel)
        return;
    // With nothing to claim, success is called right away with an empty list.
    if (EventModel->RewardsIdsToClaim().empty())
        return success({});
    collectingRewards = true;
    EventModel->CollectPendingReward({this,
                                      [this, success](const ClaimedIds &ids) {
                                          // Reset before the callback, so that the callback could
                                          // start another claim.
                                          collectingRewards = false;
                                          success(ids);
                                      }},
                                     {this, [this, fail] {
                                          collectingRewards = false;
                                          fail();
                                      }});
}

// Called when the map goes on without waiting for the bar. Claims the rewards at once.
void CollectionV2EventIslandProgressBarViewController::HandleSyncProgressBar() {
    // A routine still waiting would otherwise play the animation after the map has moved on.
    playRoutine.Stop();
    // Ends before the claim, so the map doesn't depend on how long the claim takes.
    EndPresentation();
    CollectRewards(Delegate(this, &BarController::CollectRewardsFromSyncSuccess),
                   &BarController::CollectRewardsFromSyncFail);
}

void CollectionV2EventIslandProgressBarViewController::CollectRewardsFromSyncSuccess(const ClaimedIds &) {
    // Done even without a view, because the popup doesn't need the bar.
    LeaveRewardsToPopup();
    if (!View || !EventModel)
        return;
    ForgetFutureData();
    // Stops what is still playing without running its callbacks, so AnimationComplete isn't called
    // for it. The plain display then shows the current state.
    View->ResetProgressBarAnimationAndAnimator();
    DisplayProgressBarWithoutAnimations();
}

// Rewards that the bar hasn't shown come in a popup as soon as the player is free.
void CollectionV2EventIslandProgressBarViewController::LeaveRewardsToPopup() const {
    if (!EventModel)
        return;
    // Covers all rewards that the flow manager returns for the event's source, not just the ids of
    // the last claim.
    for (const auto &reward : ServiceRef<IRewardFlowManager>()->GetRewards({EventModel->RewardSource()}))
        UnseenRewards::SetOwed(*reward);
    // Follows the loop, so that all rewards are marked as owed before the greeting continues.
    Greeting::GoOn();
}

void CollectionV2EventIslandProgressBarViewController::CollectRewardsFromSyncFail() {
    // The bar is left as it is. CollectRewards has already cleared collectingRewards, so a later
    // call can try again.
    Services::GetLogger<BarController>().Warn(
        "CollectionV2EventIslandProgressBarViewController CollectRewardsFromSyncFail, "
        "failed to collect rewards from immediate sync attempt");
}

// --- Conditions for the bar ---

class CollectionV2EventProgressBarDefinition final : public EventProgressBarDefinition {
public:
    IEventModel *EventModel() const override { return eventModel.Get(); }
    void SetEventModel(IEventModel *model) override { eventModel = model; }

    bool ShouldDisplay() const override {
        const bool isActive = eventModel && eventModel->IsActive();
        const ServiceRef<User> user;
        const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
        // False if there is no user or no level progression; the event alone then decides.
        const bool isSideContent = levels && levels->IsSideContentActive();
        Services::GetLogger<CollectionV2EventProgressBarDefinition>().Debug(
            levels ? "[CollectionV2EventProgressBarDefinition][ShouldDisplay] Common flow - EventModel.IsActive:{0} "
                     "isSideContent:{1}"
                   : "[CollectionV2EventProgressBarDefinition][ShouldDisplay] levelProgressionManager Null - "
                     "EventModel.IsActive:{0}",
            isActive, isSideContent);
        return isActive && !isSideContent;
    }
    std::unique_ptr<IEventProgressBarViewController> CreateProgressBarViewController() const override {
        // Each call makes a new controller, and the caller owns it.
        return std::make_unique<CollectionV2EventIslandProgressBarViewController>();
    }

    static void Describe(TypeDescription<CollectionV2EventProgressBarDefinition> type) {
        type.Base<EventProgressBarDefinition>();
    }

private:
    Ref<IEventModel> eventModel;
};
DESCRIBED_TYPE(CollectionV2EventProgressBarDefinition, "Tarrowby.CollectionV2EventProgressBarDefinition")

}
