#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Norvex {

struct RewardGrantedEvent;

// One granted reward on its way to the popup that shows it.
class RewardFlowData {
public:
    explicit RewardFlowData(const RewardGrantedEvent &event);
    RewardFlowData(std::shared_ptr<RewardModel> reward, IRewardSource *source);

    // May be none.
    std::shared_ptr<RewardModel> Reward;
    KeptRewardSource Source;
    // What it was given in place of, or none. Further ones appear here until the source's data is reset.
    std::shared_ptr<const RewardModels> originalRewards;
    // It came out of a chest, or another table.
    bool isDrawn = false;
    // The player has begun a level since, and could spend it there: no counter keeps it secret any more.
    bool isCounted = false;
};

}
