#pragma once

#include "Game/Rewards/RewardHolderView.h"

namespace Tarrowby {

// The component with which the reward popups show one reward.
class IRewardItem {
public:
    virtual ~IRewardItem() = default;

    virtual void Setup(const Norvex::RewardModel &reward) = 0;
    virtual void UpdateView(bool showValueText, RewardHolderView::RewardTextFormat format) = 0;
    virtual void SetAsCoinReward() = 0;
    virtual void SetAsTimedReward() = 0;
    virtual void SetAsNormalReward() = 0;
};

}
