#pragma once

#include "Game/EventKit/Popups/RewardTrackerRowLook.h"
#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Lists/ScrollObject.h"

namespace Tarrowby {

// One tier of a track of rewards, for a list.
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
    // May be none.
    Tooltip OnTooltip;
    // The rank of the chest that it shows.
    int32_t GiftBoxOverrideOrdinal;
};

// Its view: a pip on a line from the first tier to the last, and beside it what the tier brings.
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
    // The line to the tiers before and after it.
    Ref<SceneObject> topBar;
    Ref<SceneObject> bottomBar;
    Ref<Image> giftBox;
    Ref<SimpleRewardHolderViewsContainer> rewardViews;
    Ref<RewardContainerProvider> rewardContainerProvider;

    Connection tooltip;
};

}
