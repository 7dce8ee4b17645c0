/*
 * A component that displays one reward through a view assigned to it.
 */
#pragma once

#include "Game/Rewards/IRewardItem.h"

namespace Tarrowby {

class TbSaleRewardItem final : public Component {
public:
    Ref<IRewardItem> rewardView;

    void Setup(const Norvex::RewardModel &model);
    /* The view must also be a Component, otherwise the cast throws std::bad_cast. */
    void SetRewardViewActive(bool isActive) { dynamic_cast<Component &>(*rewardView).Host()->SetActive(isActive); }

    static void Describe(TypeDescription<TbSaleRewardItem> type);
};

}
