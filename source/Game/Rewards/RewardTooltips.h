#pragma once

#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include <deque>

// Tooltips that list rewards. Rewards beyond the number of rewardViews are left out. A chest is replaced by the rewards
// that `seed` draws from it, or shown itself if `seed` is `UNSEEDED`.
namespace Tarrowby {

class GenericRewardTooltip final : public GenericTooltip {
public:
    struct ViewData {
        std::vector<RewardHolderView::ViewData> Rewards;
        Ref<RectTransform> TargetRect;
    };

    GenericRewardTooltip &UpdateViewData(const std::vector<Norvex::RewardModel> &rewards, RectTransform *targetRect,
                                         RewardHolderView::RewardTextFormat textFormat, int32_t seed);
    GenericRewardTooltip &UpdateViewData(const ViewData &viewData);

    static void Describe(TypeDescription<GenericRewardTooltip> type);

private:
    std::vector<Ref<RewardHolderView>> rewardViews;
};

class SimpleRewardTooltip final : public SimpleTooltip {
public:
    void Setup(const std::vector<Norvex::RewardModel> &rewards, RewardHolderView::RewardTextFormat rewardTextFormat,
               int32_t seed);

    static void Describe(TypeDescription<SimpleRewardTooltip> type);

private:
    std::vector<Ref<RewardHolderView>> rewardViews;
};

// Lists any number of rewards. For a chest it shows the chest itself, not what it holds.
class PooledRewardTooltip final : public SimpleTooltip {
public:
    void Setup(const std::vector<Norvex::RewardModel> &rewards, RewardHolderView::RewardTextFormat rewardTextFormat);

    static void Describe(TypeDescription<PooledRewardTooltip> type);

private:
    RewardHolderView &GetRewardView();

    Ref<Transform> rewardViewContainer;
    Ref<RewardHolderView> rewardViewTemplate;

    std::deque<Ref<RewardHolderView>> rewardViewPool;
    std::vector<Ref<RewardHolderView>> rewardHolderViews;
};

}
