/*
 * Draws the progress in one tier from a ViewData and passes taps on. FullyUpdateViewData sets
 * every part, while the other public setters change a single part and leave the tooltip and the
 * tap action alone. The two optional buttons are hooked up once in OnCreated, and the tooltip
 * button falls back to the action of the overall button when there is no list to show.
 */
#include "Game/LiveEvents/Collection/CollectionV2EventProgressBarView.h"

#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

void CollectionV2EventProgressBarView::OnCreated() {
    if (overallButton)
        overallButton->Clicked.Add(Delegate(this, &CollectionV2EventProgressBarView::OnOverallButtonClick));
    if (openToolTipButton)
        openToolTipButton->Clicked.Add(Delegate(this, &CollectionV2EventProgressBarView::OnToolTipButtonClick));
}

void CollectionV2EventProgressBarView::OnToolTipButtonClick() {
    // The flag starts as false, so a tap before the first full update goes to the click action,
    // too.
    if (hasEnoughPrizesForShowingToolTip && genericRewardTooltip)
        genericRewardTooltip->Show();
    else
        OnOverallButtonClick();
}

void CollectionV2EventProgressBarView::FullyUpdateViewData(const ViewData &viewData) {
    // A target of 0 gives an empty bar instead of a division by zero. The casts keep the fraction:
    // 3 of 12 gives 0.25, where integers would give 0.
    SetProgressValue(viewData.TargetScore ? float(viewData.CurrentScore) / float(viewData.TargetScore) : 0);
    SetProgressText(viewData.CurrentScore, viewData.TargetScore);
    SetTargetObjectAndRewardData(viewData.TargetObjectSprite.Get(), viewData.MainReward);
    if (timeLeftView)
        timeLeftView->UpdateViewData(viewData.TimeLeftViewData, true);
    UpdateToolTip(viewData);
    // An empty OnClick replaces the old action as well, so a tap can't run the action of earlier
    // data.
    click = viewData.OnClick;
}

void CollectionV2EventProgressBarView::UpdateToolTip(const ViewData &viewData) {
    // Set before the early return, so that it always matches the latest data. With 0 or 1 rewards,
    // the tap runs the click action instead.
    hasEnoughPrizesForShowingToolTip = viewData.ItemIdsInOrder.size() > 1;
    if (!hasEnoughPrizesForShowingToolTip || !genericRewardTooltip)
        return;
    GenericRewardTooltip::ViewData rewards;
    // The vector gives the order, since the map is sorted by id. Each id needs an entry in the
    // map, because at() throws for a missing one.
    for (const std::string &id : viewData.ItemIdsInOrder)
        rewards.Rewards.push_back(viewData.RewardDataByItemId.at(id));
    rewards.TargetRect = minorRewardFlow->GetComponent<RectTransform>();
    genericRewardTooltip->UpdateViewData(rewards);
}

void CollectionV2EventProgressBarView::SetTargetObjectAndRewardData(Sprite *sprite,
                                                                    const RewardHolderView::ViewData &reward) {
    targetObjectImage->SetSprite(sprite);
    minorRewardFlow->ResetImmediate();
    minorRewardFlow->Display();
    minorRewardFlow->UpdateViewData(reward);
}

// Expects the share of the tier, from 0 to 1, and passes it on without clamping.
void CollectionV2EventProgressBarView::SetProgressValue(float progress) { progressSlider->SetFillAmount(progress); }

void CollectionV2EventProgressBarView::SetProgressText(int32_t current, int32_t target) {
    progressText->SetText(Format("{0}/{1}", current, target));
}

void CollectionV2EventProgressBarView::Describe(TypeDescription<CollectionV2EventProgressBarView> type) {
    using Self = CollectionV2EventProgressBarView;
    type.Base<Component>()
        .Fields<&Self::targetObjectImage, &Self::minorRewardFlow, &Self::progressSlider, &Self::progressText,
                &Self::timeLeftView, &Self::genericRewardTooltip, &Self::overallButton, &Self::openToolTipButton>();
}
DESCRIBED_TYPE(CollectionV2EventProgressBarView, "Tarrowby.CollectionV2EventProgressBarView")

}
