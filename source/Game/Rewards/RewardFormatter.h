#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Game/Configuration/Constants/Currencies.h"

namespace Tarrowby {

// The strategy for this reward key; null if there is none, or no reward service yet.
Norvex::IRewardStrategy *FindRewardStrategy(const std::string &key);

class RewardFormatter {
public:
    // A text such as "x3", "+250" or "1h 30m"; empty for an unknown reward.
    static std::string GetRewardAmount(const Norvex::RewardModel &reward, bool useX, bool usePlus);
};

}
