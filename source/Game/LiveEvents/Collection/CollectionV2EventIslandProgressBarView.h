#pragma once

#include "Game/LiveEvents/Collection/CollectionV2EventProgressBarView.h"
#include "Game/LiveEvents/Collection/CollectionV2ProgressBarFillAnimation.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class CollectionV2GemModel;
class RewardContainerProvider;

// The progress bar of a collection on the map. It plays the progress of a level: pieces fly in, tier after tier fills
// up, and the reward of each is shown on the bar, or in a popup if it comes in a box.
class CollectionV2EventIslandProgressBarView final : public Component, public Norvex::IBindableComponent {
public:
    using CollectAnimationData = CollectionV2ProgressBarFillAnimation::CollectAnimationData;

    // The progress of one tier.
    struct CollectedTierViewData {
        Ref<Sprite> CollectedItemSprite;
        RewardHolderView::ViewData RewardViewData;
        int32_t PreviousValue = 0;
        int32_t NewValue = 0;
        int32_t TargetValue = 0;
    };
    struct CollectedRewardItemAnimationData {
        // The rewards of all tiers that wait to be collected.
        std::vector<RewardHolderView::ViewData> CollectedRewardItemsViewData;
        // What the bar shows once these rewards have been collected.
        CollectionV2EventProgressBarView::ViewData NextTierProgressBarViewData;
    };
    // The tier that was begun but not filled, if any.
    using RewardOverflowAnimationData = std::optional<CollectedTierViewData>;

    // Stands in as the rewards' source if the event is gone or has none.
    struct CollectionV2RewardSource final : Norvex::IRewardSource {
        std::optional<std::string> Id() const override { return "Collection"; }
        std::optional<std::string> DisplayName() const override { return "Collection"; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }
    };

    static constexpr std::string_view DEFAULT_IDLE_ANIMATION_STATE = "CollectionsV2_Ani_ProgressBar_Idle";

    void Bind() override;
    void Unbind() override;

    void DisplayProgressBar(const CollectionV2EventProgressBarView::ViewData &viewData);
    // Each Setup function must be called before the Display function that follows it.
    void SetupCollectedObjectsAnimationData(int32_t collectedAmount, const std::vector<CollectedTierViewData> &list);
    void DisplayCollectedItem(bool hasBonus, Action animationOverCallback);
    void SetupCollectedRewardItemAnimationData(const CollectedRewardItemAnimationData &data,
                                               const RewardOverflowAnimationData &overflowData);
    void DisplayRewardCollection(Action animationOverCallback);

    void SetCollectTierInfos(std::vector<CollectionV2CollectedStuffTierInfo> infos) {
        collectionV2ProgressBarFillAnimation->SetCollectionTierInfos(std::move(infos));
    }
    void SetUpTierChestKeyMap(std::vector<TierChestOrdinal> map) { TierChestOrdinalMap = std::move(map); }
    std::optional<int32_t> TryGetTierChestOrdinal(int32_t tier) const;
    void TogglePauseProgressBarFill(bool pause) {
        collectionV2ProgressBarFillAnimation->TogglePauseProgressBarFill(pause);
    }
    void PlayAnimatorRewardReset();
    void ResetAnimator();
    // Stops all animations without calling back.
    void ResetProgressBarAnimationAndAnimator();
    // Called by animation clips.
    void StartTweenSingleMotionGroupTween(int32_t index);
    void Dispose() { collectionV2EventProgressBarView->Dispose(); }

    static void Describe(TypeDescription<CollectionV2EventIslandProgressBarView> type);

private:
    void OnUpdateProgressBarSprite(Sprite *sprite, const RewardHolderView::ViewData &reward);
    void OnUpdateProgressBarValues(int32_t current, int32_t total);
    void OnUpdateProgressBarProgress(float progress);
    void OnProgressBarAnimationOver() { Action{collectAnimationOverCallback}(); }
    void OnRewardCollectionAnimationOver() { Action{rewardAnimationOverCallback}(); }
    void OnPlayOnlyBarProgressOnceOver() { Action{progressAfterRewardAnimationOverCallback}(); }
    void OnHandleScrollToStoreEvent() { isOnIslandHomePage = false; }
    void OnHandleScrollToHomeEvent() { isOnIslandHomePage = true; }

    void OnProgressBarFull(const CollectionV2CollectedStuffTierInfo &tierInfo);
    void PlayMinorRewardFlow(const CollectionV2CollectedStuffTierInfo &tierInfo);
    void OnMinorRewardFlowOver();
    void PlayMajorRewardFlow(const CollectionV2CollectedStuffTierInfo &tierInfo);
    void OnMajorRewardFlowComplete() { TogglePauseProgressBarFill(false); }
    std::vector<std::shared_ptr<Norvex::RewardFlowData>>
    GetRewardFlowDatas(const CollectionV2CollectedStuffTierInfo &tierInfo);
    void SetupChestSprite(int32_t tier);
    Norvex::IRewardSource &RewardSource();
    void PlayOverflow();

    Ref<Hostside::Animator> animator;
    Ref<Image> collectedTargetObjectImage;
    Ref<Label> collectedTargetObjectAmountText;
    Ref<CollectionV2EventProgressBarView> collectionV2EventProgressBarView;
    Ref<CollectionV2ProgressBarFillAnimation> collectionV2ProgressBarFillAnimation;
    Ref<MinorRewardFlowContainer> minorRewardFlow;
    // How the popup for a tier's reward looks, and the chest in it.
    std::shared_ptr<Norvex::RewardSetData> rewardSetData = std::make_shared<Norvex::RewardSetData>();
    Ref<RewardContainerProvider> rewardContainerProvider;
    Ref<Norvex::MotionController> motionController;

    CollectionV2EventProgressBarView::ViewData nextProgressBarViewDataAfterCollectRewards;
    std::optional<CollectAnimationData> nonRewardedOverFlowAnimationDataAfterCollectedRewards;
    CollectionV2RewardSource BackupRewardSource;
    std::vector<TierChestOrdinal> TierChestOrdinalMap;
    // False while the map shows its store.
    bool isOnIslandHomePage = true;
    Ref<CollectionV2GemModel> gemModel;
    Action collectAnimationOverCallback;
    Action rewardAnimationOverCallback;
    Action progressAfterRewardAnimationOverCallback;
    Norvex::BusHandlers handlers;
};

}
