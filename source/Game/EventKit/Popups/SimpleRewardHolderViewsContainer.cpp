/*
 * Fills a fixed row of views with rewards, or puts a tooltip button in place of the whole row if
 * they don't fit. DisplayRewards and DisplayUnopened share one layout path and differ only in
 * whether chests are expanded first. The rewards that didn't fit are kept for the button's signal.
 */
#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"

#include "Game/Rewards/Tables/NestedPayoutUtil.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void SimpleRewardHolderViewsContainer::DisplayRewards(const Norvex::RewardModels &rewards, int32_t seed) {
    const bool isUnopened = seed == Norvex::IRewardService::UNSEEDED;
    // Expansion comes before the count, so one chest that yields four rewards needs four views.
    DisplayUnopened(isUnopened ? rewards : NestedPayoutUtil::ExpandRewards(rewards, seed));
}

void SimpleRewardHolderViewsContainer::DisplayUnopened(const Norvex::RewardModels &rewards) {
    // With three views, three rewards fit and a fourth brings up the button. Without a button
    // there is always room, and the loop below leaves out the fourth.
    const bool hasRoom = !rewardToolTipTarget || rewards.size() <= rewardHolderViews.size();
    if (rewardToolTipTarget)
        rewardToolTipTarget->Host()->SetActive(!hasRoom);
    if (!hasRoom) {
        // Stored only here, as the button that reads it is inactive whenever the rewards fit.
        rewardModelList = rewards;
        return HideRewards();
    }
    for (size_t i = 0; i < rewardHolderViews.size(); ++i) {
        RewardHolderView &view = *rewardHolderViews[i];
        if (i >= rewards.size()) {
            // A view beyond the last reward may still show one from an earlier call.
            view.Dismiss();
            continue;
        }
        // Displays the view again each time, since a view without an icon dismisses itself.
        view.Display();
        view.UpdateViewData(&rewards[i], RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable, true);
    }
}

void SimpleRewardHolderViewsContainer::HideRewards() {
    for (const Ref<RewardHolderView> &view : rewardHolderViews)
        view->Dismiss();
}

void SimpleRewardHolderViewsContainer::OnToolTipButtonClicked() {
    OnToolTipClick.Raise(rewardModelList, rewardToolTipTarget.Get());
}

void SimpleRewardHolderViewsContainer::Describe(TypeDescription<SimpleRewardHolderViewsContainer> type) {
    type.Base<Component>()
        .Fields<&SimpleRewardHolderViewsContainer::rewardHolderViews,
                &SimpleRewardHolderViewsContainer::rewardToolTipTarget>()
        .Methods<&SimpleRewardHolderViewsContainer::OnToolTipButtonClicked>();
}
DESCRIBED_TYPE(SimpleRewardHolderViewsContainer, "Tarrowby.SimpleRewardHolderViewsContainer")

}
