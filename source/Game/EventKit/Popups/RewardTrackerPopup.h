#pragma once

#include "Game/EventKit/Popups/RewardTrackerRowLook.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

struct RewardTrackerPopupConfig : Norvex::PopupConfig {
    RewardTrackerPopupConfig() { type = CanvasViewType::REWARD_TRACKER_POPUP; }
    static void Describe(TypeDescription<RewardTrackerPopupConfig> type);

    // The title in the player's language.
    std::string title;
    // The rewards of each stage.
    std::vector<Norvex::RewardModels> rewards;
    // The index of the player's current stage. The rewards of earlier stages are earned.
    int32_t currentRewardIndex = 0;
    // The pictures of the gift boxes, by stage. There may be fewer than stages, or none.
    std::vector<Ref<Sprite>> giftboxes;
    // From this number of rewards on, a stage shows them in a box. If it is 0 or less, a box is only used when there is
    // no room for the rewards.
    int32_t minRewardCountForGiftBox = -1;
};

// One stage in the list of a RewardTrackerPopup.
class RewardTrackerListItem final : public RectComponent {
public:
    // Raised when the box is tapped, with the rewards in it and its transform.
    Signal<RewardTrackerListItem, const Norvex::RewardModels &, RectTransform *> OnToolTipClick;

    void Setup(const Norvex::RewardModels &rewards, int32_t index, RewardTrackerItemState state);
    void Setup(const Norvex::RewardModels &rewards, int32_t index, RewardTrackerItemState state, Sprite *giftBoxSprite,
               int32_t newMinRewardCountForGiftBox);
    void SetupGrandPrice(const Norvex::RewardModels &rewards, int32_t index, RewardTrackerItemState state);
    void Reset();
    void SetupRewards(const Norvex::RewardModels &rewards);
    void SetState(RewardTrackerItemState state) { look.SetState(state); }
    void OnToolTipButtonClicked();

    static void Describe(TypeDescription<RewardTrackerListItem> type);

private:
    bool ComeInBox(size_t rewardCount) const;

    RewardTrackerRowLook look;
    Ref<Image> giftBox;
    Ref<RectTransform> rewardToolTipTarget;
    std::vector<Ref<RewardItem>> rewardItemInstances;

    Norvex::RewardModels rewardModelList;
    int32_t minRewardCountForGiftBox = -1;
};

// Lists the rewards of an event's stages.
class RewardTrackerPopup final : public BasePopup<RewardTrackerPopupConfig> {
public:
    static constexpr float ROW_HEIGHT = 155;

    void Display() override;
    void RefreshUI();
    void ScrollToCurrentReward(float y);
    void ShowToolTip(const Norvex::RewardModels &rewards, RectTransform *target);

    static void Describe(TypeDescription<RewardTrackerPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> titleText;
    Ref<RewardTrackerListItem> rewardListItem;
    Ref<RectTransform> rewardListContainer;
    Ref<GenericRewardTooltip> rewardToolTip;

    std::vector<Ref<RewardTrackerListItem>> instantiatedPanels;
    float currentRewardPosition = 0;
};

}
