#pragma once

#include "Game/EventKit/ProgressBar/BaseEventProgressBarViewController.h"
#include "Game/LiveEvents/Collection/CollectionV2ViewDataBuilder.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct CollectionEventV2PopupConfig;

// Controls the bar of a collection on the map: chooses what it shows, plays the progress of a level when the map asks
// for it, and claims the rewards.
class CollectionV2EventIslandProgressBarViewController final
    : public BaseEventProgressBarViewController<CollectionV2GemModel, CollectionV2EventIslandProgressBarView> {
public:
    bool IsPresenting() const override { return isPresenting; }
    bool HasRewardsToBeCollectedFromLastMatch() const {
        return EventModel && EventModel->LastCollectedStuff().HasRewardsToBeCollected;
    }
    // Returns false if there is nothing to animate. Otherwise a DisplayProgressBarAnimationDone follows.
    bool TryPlayAnimation();
    void ShowCollectionV2Popup();

protected:
    void Initialize() override;
    void OnShow() override;
    void OnDismiss() override;

private:
    using Builder = CollectionV2ViewDataBuilder;
    using ClaimedIds = std::vector<std::string>;

    void InternalDisplayProgressBar();
    void DisplayProgressBarWithoutAnimations();
    void DisplayAndSetupWithoutRewardsToBeClaimed();
    void DisplayAndSetupWithRewardsToBeClaimed();
    void SetUpRewards(const Builder::IslandProgressBarData &island, const Builder::CollectedRewards &collected);
    void Display(Builder::BarData bar);
    void ForgetFutureData();

    Routine WaitAndPlayAnimations();
    void PlayAnimations();
    void CollectRewardsSuccess(const ClaimedIds &ids);
    void PlayRewardAnimationAfterCollectSuccess();
    void AnimationComplete();
    // Lets the map go on. The bar stays as it is.
    void EndPresentation();
    void CollectRewards(Delegate<void(const ClaimedIds &ids)> success, Action fail);
    void HandleSyncProgressBar();
    void CollectRewardsFromSyncSuccess(const ClaimedIds &ids);
    void LeaveRewardsToPopup() const;
    static void CollectRewardsFromSyncFail();

    std::shared_ptr<CollectionEventV2PopupConfig> collectionEventV2PopupConfig;
    // Lives as long as the controller, since destroying the builder ends its requests.
    std::unique_ptr<Builder> collectionV2ViewDataBuilder;
    Builder::Future<Builder::IslandProgressBarData> progressBarFutureData;
    Routine playRoutine;
    bool isPresenting = false;
    bool animationSetupDone = false;
    bool collectingRewards = false;
    Norvex::BusHandlers handlers;
};

}
