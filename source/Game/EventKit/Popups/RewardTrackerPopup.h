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

    // In the player's language.
    std::string title;
    // For each stage.
    std::vector<Norvex::RewardModels> rewards;
    // The stage that the player is at, from 0. Those before it are earned.
    int32_t currentRewardIndex = 0;
    // For each stage; there may be fewer, or none.
    std::vector<Ref<Sprite>> giftboxes;
    // So many rewards come in a box; with 0 or less only those for which there is no room.
    int32_t minRewardCountForGiftBox = -1;
};

// One stage of that popup.
class RewardTrackerListItem final : public RectComponent {
public:
    // The box was tapped. With what is in it, and its place.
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

// Lists what the stages of an event bring.
class RewardTrackerPopup final : public BasePopup<RewardTrackerPopupConfig> {
public:
    // That of its rows.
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
