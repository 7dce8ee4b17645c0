#pragma once

#include "Game/EventKit/Popups/RewardTrackerRowLook.h"
#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Lists/ScrollObject.h"

namespace Tarrowby {

// The data of one tier in a list of rewards.
struct RewardTrackerItemScrollObjectData final : ScrollObjectData {
    using RewardTrackerItemState = Tarrowby::RewardTrackerItemState;
    using Tooltip = Delegate<void(const Norvex::RewardModels &rewards, RectTransform *target)>;

    RewardTrackerItemScrollObjectData(ScrollObjectTypeEnum templateType, Norvex::RewardModels tierRewards,
                                      int32_t tierIndex, int32_t rewardSeed, RewardTrackerItemState trackerState,
                                      bool isGrandPrice, Tooltip onTooltip, int32_t giftBoxOverrideOrdinal)
        : ScrollObjectData(templateType), TierRewards(std::move(tierRewards)), TierIndex(tierIndex),
          RewardSeed(rewardSeed), trackerState(trackerState), IsGrandPrice(isGrandPrice),
          OnTooltip(std::move(onTooltip)), GiftBoxOverrideOrdinal(giftBoxOverrideOrdinal) {}

    Norvex::RewardModels TierRewards;
    // Counted from 1.
    int32_t TierIndex;
    int32_t RewardSeed;
    RewardTrackerItemState trackerState;
    bool IsGrandPrice;
    // May be null.
    Tooltip OnTooltip;
    // Chooses the picture of the chest that the tier shows.
    int32_t GiftBoxOverrideOrdinal;
};

// The view of a tier: a pip on the line that connects all tiers, and beside it the tier's rewards.
class RewardTrackerItemScrollObject final : public ScrollObjectV2 {
public:
    // Data of another kind is ignored.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void SetState(RewardTrackerItemState state);
    void SetupGrandPrice(bool toggle);
    void Reset();

    static void Describe(TypeDescription<RewardTrackerItemScrollObject> type);

private:
    RewardTrackerRowLook look;
    // The lines to the previous and to the next tier.
    Ref<SceneObject> topBar;
    Ref<SceneObject> bottomBar;
    Ref<Image> giftBox;
    Ref<SimpleRewardHolderViewsContainer> rewardViews;
    Ref<RewardContainerProvider> rewardContainerProvider;

    Connection tooltip;
};

}
