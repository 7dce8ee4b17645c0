#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Norvex {

struct RewardGrantedEvent;

// A granted reward that waits for the popup that shows it.
class RewardFlowData {
public:
    explicit RewardFlowData(const RewardGrantedEvent &event);
    RewardFlowData(std::shared_ptr<RewardModel> reward, IRewardSource *source);

    // The granted reward; may be null.
    std::shared_ptr<RewardModel> Reward;
    KeptRewardSource Source;
    // The rewards that this one replaces, since they couldn't be granted; null if there are none. The list is shared
    // with the reward's source, which may still add to it.
    std::shared_ptr<const RewardModels> originalRewards;
    // Whether the reward came from a payout table, such as that of a chest.
    bool isDrawn = false;
    // Whether the player has begun a level after the grant. He could spend the reward there, so counters show it from
    // then on.
    bool isCounted = false;
};

}
