#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Describe.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// Shows the reward in the view. If it has no icon, the view is hidden, which would otherwise show the icon of the
// reward before.
static void ShowRewardIn(RewardHolderView &view, const Norvex::RewardModel &reward,
                         RewardHolderView::RewardTextFormat format) {
    view.Display();
    view.UpdateViewData(&reward, format, true);
}

// Shows the rewards, and instead of a chest what the seed draws from it. Without a seed the chest itself is shown,
// because a draw would give another result than the one that is paid.
static void ShowExpandedRewards(const std::vector<Ref<RewardHolderView>> &views,
                                const std::vector<Norvex::RewardModel> &rewards,
                                RewardHolderView::RewardTextFormat format, int32_t seed) {
    const bool isUnopened = seed == Norvex::IRewardService::UNSEEDED;
    const std::vector<Norvex::RewardModel> expanded =
        isUnopened ? rewards : NestedPayoutUtil::ExpandRewards(rewards, seed);
    for (size_t i = 0; i < views.size(); ++i) {
        if (i < expanded.size())
            ShowRewardIn(*views[i], expanded[i], format);
        else
            views[i]->Dismiss();
    }
}

GenericRewardTooltip &GenericRewardTooltip::UpdateViewData(const std::vector<Norvex::RewardModel> &rewards,
                                                           RectTransform *targetRect,
                                                           RewardHolderView::RewardTextFormat textFormat,
                                                           int32_t seed) {
    SetTargetRectPosition(targetRect);
    ShowExpandedRewards(rewardViews, rewards, textFormat, seed);
    return *this;
}

GenericRewardTooltip &GenericRewardTooltip::UpdateViewData(const ViewData &viewData) {
    SetTargetRectPosition(viewData.TargetRect.Get());
    for (size_t i = 0; i < rewardViews.size(); ++i) {
        rewardViews[i]->Dismiss();
        if (i >= viewData.Rewards.size())
            continue;
        rewardViews[i]->UpdateViewData(viewData.Rewards[i]);
        rewardViews[i]->Display();
    }
    return *this;
}

void SimpleRewardTooltip::Setup(const std::vector<Norvex::RewardModel> &rewards,
                                RewardHolderView::RewardTextFormat rewardTextFormat, int32_t seed) {
    ShowExpandedRewards(rewardViews, rewards, rewardTextFormat, seed);
}

void PooledRewardTooltip::Setup(const std::vector<Norvex::RewardModel> &rewards,
                                RewardHolderView::RewardTextFormat rewardTextFormat) {
    for (const Ref<RewardHolderView> &view : std::exchange(rewardHolderViews, {})) {
        rewardViewPool.push_back(view);
        view->Dismiss();
    }
    for (const Norvex::RewardModel &reward : rewards)
        ShowRewardIn(GetRewardView(), reward, rewardTextFormat);
}

RewardHolderView &PooledRewardTooltip::GetRewardView() {
    if (rewardViewPool.empty())
        rewardViewPool.emplace_back(Instantiate(rewardViewTemplate, rewardViewContainer.Get()));
    RewardHolderView &view = *rewardHolderViews.emplace_back(rewardViewPool.front());
    rewardViewPool.pop_front();
    // The pool may return views in any order, so each is moved to the end.
    view.GetTransform()->SetAsLastSibling();
    return view;
}

void GenericRewardTooltip::Describe(TypeDescription<GenericRewardTooltip> type) {
    type.Base<GenericTooltip>().Fields<&GenericRewardTooltip::rewardViews>();
}
void SimpleRewardTooltip::Describe(TypeDescription<SimpleRewardTooltip> type) {
    type.Base<SimpleTooltip>().Fields<&SimpleRewardTooltip::rewardViews>();
}
void PooledRewardTooltip::Describe(TypeDescription<PooledRewardTooltip> type) {
    type.Base<SimpleTooltip>()
        .Fields<&PooledRewardTooltip::rewardViewContainer, &PooledRewardTooltip::rewardViewTemplate>();
}

DESCRIBED_TYPE(GenericRewardTooltip, "Tarrowby.GenericRewardTooltip")
DESCRIBED_TYPE(SimpleRewardTooltip, "Tarrowby.SimpleRewardTooltip")
DESCRIBED_TYPE(PooledRewardTooltip, "Tarrowby.PooledRewardTooltip")

}
