#pragma once

#include "Engine/Rewards/IRewardService.h"

namespace Tarrowby {

inline constexpr std::string_view COINS_REWARD_KEY = "Coins";

// None also while there is no reward service.
Norvex::IRewardStrategy *FindRewardStrategy(const std::string &key);

class RewardFormatter {
public:
    // "x3", "+250", "1h 30m"; empty for a reward that nobody knows.
    static std::string GetRewardAmount(const Norvex::RewardModel &reward, bool useX, bool usePlus);
};

class NestedPayoutUtil {
public:
    // What the rewards come to when their payout tables have been drawn, each key once. The same seed draws the same.
    static std::vector<Norvex::RewardModel> ExpandRewards(const std::vector<Norvex::RewardModel> &rewards, int32_t seed,
                                                          bool validate = false, const std::string &context = {});
};

}
