#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Norvex {

struct RewardGrantedEvent;

// A granted reward that waits for the popup that shows it.
class RewardFlowData {
public:
    explicit RewardFlowData(const RewardGrantedEvent &event);
    RewardFlowData(std::shared_ptr<RewardModel> reward, IRewardSource *source);

    // May be null.
    std::shared_ptr<RewardModel> Reward;
    KeptRewardSource Source;
    // The rewards for which this one is a substitute, or null. The source adds to the list until its data is reset.
    std::shared_ptr<const RewardModels> originalRewards;
    // Whether the reward was drawn from a chest, or another table.
    bool isDrawn = false;
    // Whether the player has begun a level after the grant. He could spend the reward there, so counters show it from
    // then on.
    bool isCounted = false;
};

}
