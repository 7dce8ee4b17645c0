#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Game/Configuration/Constants/Currencies.h"

namespace Tarrowby {

// Null also while there is no reward service.
Norvex::IRewardStrategy *FindRewardStrategy(const std::string &key);

class RewardFormatter {
public:
    // "x3", "+250", "1h 30m"; empty for a reward that nobody knows.
    static std::string GetRewardAmount(const Norvex::RewardModel &reward, bool useX, bool usePlus);
};

}
