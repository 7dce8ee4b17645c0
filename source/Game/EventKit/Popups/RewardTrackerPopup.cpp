/*
 * Builds a popup with one row for each stage of a reward track and scrolls to the player's current
 * stage. RefreshUI replaces all rows from the config and remembers the scroll position, which
 * Display applies again after the layout. A row shows its rewards one by one or, if there are too
 * many, as a box; a tap on the box passes the rewards up through OnToolTipClick to the popup's
 * tooltip. Rows take their state from the stage index alone.
 */
#include "Game/EventKit/Popups/RewardTrackerPopup.h"

#include "Game/Configuration/Constants/Currencies.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// --- The list of stages ---

bool RewardTrackerPopup::Setup() {
    RefreshUI();
    return true;
}

// Scrolls again, since the list had no height before.
void RewardTrackerPopup::Display() {
    BasePopup::Display();
    Layout::RebuildImmediately(GetComponent<RectTransform>());
    ScrollToCurrentReward(currentRewardPosition);
}

void RewardTrackerPopup::RefreshUI() {
    const RewardTrackerPopupConfig &track = Config();
    titleText->SetText(track.title);
    // The list is emptied before the old rows are destroyed, so it holds only new rows afterwards.
    for (const Ref<RewardTrackerListItem> &row : std::exchange(instantiatedPanels, {}))
        Destroy(row->Host());

    // Stays 0, the top of the list, if no stage is the current one, as when currentRewardIndex
    // equals the number of stages.
    currentRewardPosition = 0;
    for (int32_t i = 0; i < int32_t(track.rewards.size()); ++i) {
        RewardTrackerListItem &row =
            *instantiatedPanels.emplace_back(Instantiate(rewardListItem, rewardListContainer.Get()));
        row.Host()->SetActive(true);
        // With currentRewardIndex 2, the stages 0 and 1 are earned, 2 is current and the later
        // ones are unearned.
        const auto state = i < track.currentRewardIndex    ? RewardTrackerItemState::Earned
                           : i == track.currentRewardIndex ? RewardTrackerItemState::Current
                                                           : RewardTrackerItemState::Unearned;
        // Stages beyond the end of giftboxes keep the picture and the box limit that the row
        // template has.
        if (size_t(i) < track.giftboxes.size())
            row.Setup(track.rewards[size_t(i)], i + 1, state, track.giftboxes[size_t(i)].Get(),
                      track.minRewardCountForGiftBox);
        else
            row.Setup(track.rewards[size_t(i)], i + 1, state);
        row.OnToolTipClick.Add(Delegate(this, &RewardTrackerPopup::ShowToolTip));
        // The rows above determine the position: the third stage has index 2 and lies at 2 * 155 =
        // 310.
        if (state == RewardTrackerItemState::Current)
            currentRewardPosition = float(i) * ROW_HEIGHT;
    }
    ScrollToCurrentReward(currentRewardPosition);
}

void RewardTrackerPopup::ScrollToCurrentReward(float y) { rewardListContainer->SetAnchoredPosition({0, y}); }

void RewardTrackerPopup::ShowToolTip(const RewardModels &rewards, RectTransform *target) {
    // The rows share this tooltip, so it is filled anew before it moves to the tapped box.
    rewardToolTip->UpdateViewData(rewards, target, RewardHolderView::RewardTextFormat::RewardFormatter,
                                  IRewardService::UNSEEDED);
    rewardToolTip->ShowInWorldSpace(target->Position(), true, true);
}

// --- One stage ---

void RewardTrackerListItem::Setup(const RewardModels &rewards, int32_t index, RewardTrackerItemState state) {
    // Reset comes first because it hides the rewards, the box and the marks; what follows only
    // switches on what is needed. An earned stage therefore shows no rewards.
    Reset();
    look.SetNumber(index);
    if (state != RewardTrackerItemState::Earned)
        SetupRewards(rewards);
    SetState(state);
}

void RewardTrackerListItem::Setup(const RewardModels &rewards, int32_t index, RewardTrackerItemState state,
                                  Sprite *giftBoxSprite, int32_t newMinRewardCountForGiftBox) {
    // The limit must be set before the other Setup, which already uses it to choose between the
    // box and single rewards.
    minRewardCountForGiftBox = newMinRewardCountForGiftBox;
    Setup(rewards, index, state);
    if (giftBox)
        giftBox->SetSprite(giftBoxSprite);
}

void RewardTrackerListItem::SetupGrandPrice(const RewardModels &rewards, int32_t index, RewardTrackerItemState state) {
    Setup(rewards, index, state);
    // Must follow Setup, whose Reset switches the grand prize look off.
    look.SetGrandPrize(true);
}

void RewardTrackerListItem::Reset() {
    look.Reset();
    for (const Ref<RewardItem> &item : rewardItemInstances)
        item->Host()->SetActive(false);
    rewardToolTipTarget->Host()->SetActive(false);
}

// A box is used when the rewards outnumber the item views, or from the limit on. With four views
// and a limit of 3, two rewards are shown singly and three in a box; with a limit of 0, only five
// or more need one. The test for at least 1 also keeps a negative limit from being cast to a huge
// size.
bool RewardTrackerListItem::ComeInBox(size_t rewardCount) const {
    return rewardCount > rewardItemInstances.size() ||
           (minRewardCountForGiftBox >= 1 && rewardCount >= size_t(minRewardCountForGiftBox));
}

void RewardTrackerListItem::SetupRewards(const RewardModels &rewards) {
    // Kept for OnToolTipButtonClicked, which passes the rewards on long after this call.
    rewardModelList = rewards;
    if (ComeInBox(rewards.size()))
        return rewardToolTipTarget->Host()->SetActive(true);
    for (size_t i = 0; i < rewards.size(); ++i) {
        // The index is within range, since ComeInBox has sent longer lists to the box. Views
        // beyond the last reward stay hidden from Reset.
        RewardItem &item = *rewardItemInstances[i];
        item.Host()->SetActive(true);
        item.ShowX = rewards[i].Key != Store::Currencies::COINS;
        item.SetupAndAutoDetectRewardType(rewards[i]);
        item.UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    }
}

void RewardTrackerListItem::OnToolTipButtonClicked() {
    OnToolTipClick.Raise(rewardModelList, rewardToolTipTarget.Get());
}

void RewardTrackerPopupConfig::Describe(TypeDescription<RewardTrackerPopupConfig> type) {
    type.Base<PopupConfig>()
        .State<&RewardTrackerPopupConfig::title>("title")
        .State<&RewardTrackerPopupConfig::currentRewardIndex>("currentRewardIndex")
        .State<&RewardTrackerPopupConfig::minRewardCountForGiftBox>("minRewardCountForGiftBox");
}
void RewardTrackerListItem::Describe(TypeDescription<RewardTrackerListItem> type) {
    type.Base<RectComponent>()
        .Fields<&RewardTrackerListItem::look, &RewardTrackerListItem::giftBox,
                &RewardTrackerListItem::rewardToolTipTarget, &RewardTrackerListItem::rewardItemInstances>()
        .Methods<&RewardTrackerListItem::OnToolTipButtonClicked>();
}
void RewardTrackerPopup::Describe(TypeDescription<RewardTrackerPopup> type) {
    type.Base<BasePopup>()
        .Fields<&RewardTrackerPopup::titleText, &RewardTrackerPopup::rewardListItem,
                &RewardTrackerPopup::rewardListContainer, &RewardTrackerPopup::rewardToolTip>();
}
DESCRIBED_TYPE(RewardTrackerPopupConfig, "Tarrowby.RewardTrackerPopupConfig")
DESCRIBED_TYPE(RewardTrackerListItem, "Tarrowby.RewardTrackerListItem")
DESCRIBED_TYPE(RewardTrackerPopup, "Tarrowby.RewardTrackerPopup")

}
