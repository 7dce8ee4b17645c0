/*
 * Fills a pooled list row with one tier's data. Each setup first returns the row to its plain
 * look, because the state and the grand prize only change parts of it and a reused row would keep
 * marks of its last tier. The state is set after the rewards are displayed, so that an earned tier
 * ends up with them hidden.
 */
#include "Game/EventKit/Popups/RewardTrackerItemScrollObject.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void RewardTrackerItemScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    const auto tier = dynamic_cast<const RewardTrackerItemScrollObjectData *>(item.get());
    if (!tier)
        return;
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    Reset();
    giftBox->SetSprite(rewardContainerProvider->GetContainerClosedSpriteOrdinal(tier->GiftBoxOverrideOrdinal));
    rewardViews->DisplayRewards(tier->TierRewards, tier->RewardSeed);
    look.SetNumber(tier->TierIndex);
    // The first tier has no tier before it to connect to.
    topBar->SetActive(tier->TierIndex != 1);
    SetState(tier->trackerState);
    SetupGrandPrice(tier->IsGrandPrice);
    // A reused row still has the connection of its last tier. Without the removal, one tap would
    // also call the old handler.
    rewardViews->OnToolTipClick.Remove(tooltip);
    if (tier->OnTooltip)
        tooltip = rewardViews->OnToolTipClick.Add(tier->OnTooltip);
}

void RewardTrackerItemScrollObject::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    Reset();
}

void RewardTrackerItemScrollObject::Reset() {
    look.Reset();
    topBar->SetActive(true);
    rewardViews->Host()->SetActive(true);
    SetupGrandPrice(false);
}

void RewardTrackerItemScrollObject::SetState(RewardTrackerItemState state) {
    look.SetState(state);
    const bool isEarned = state == RewardTrackerItemState::Earned;
    giftBox->Host()->SetActive(!isEarned);
    // Not HideRewards(), which would leave the tooltip button visible.
    if (isEarned)
        rewardViews->Host()->SetActive(false);
}

// The line to the next tier is hidden for the grand prize, and Reset brings it back by passing
// false.
void RewardTrackerItemScrollObject::SetupGrandPrice(bool toggle) {
    look.SetGrandPrize(toggle);
    bottomBar->SetActive(!toggle);
}

void RewardTrackerItemScrollObject::Describe(TypeDescription<RewardTrackerItemScrollObject> type) {
    using Self = RewardTrackerItemScrollObject;
    type.Base<ScrollObjectV2>()
        .Fields<&Self::look, &Self::topBar, &Self::bottomBar, &Self::giftBox, &Self::rewardViews,
                &Self::rewardContainerProvider>();
}
DESCRIBED_TYPE(RewardTrackerItemScrollObject, "Tarrowby.RewardTrackerItemScrollObject")

}
