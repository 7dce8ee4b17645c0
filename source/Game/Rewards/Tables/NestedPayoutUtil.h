#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PayoutTable.h"

#include <set>

namespace Tarrowby {

// Turns a reward into the plain rewards that it stands for, through tables and dynamic rewards of any depth. Nothing is
// granted. A weighted table draws as often as its quantity says, a list table multiplies its entries by it.
class NestedPayoutUtil {
public:
    using Keys = std::set<std::string>;

    struct Options {
        int32_t seed = Norvex::IRewardService::UNSEEDED;
        // No table pays these keys, but as its default payout.
        Keys rewardBlacklist;
        // Each key once.
        bool doMerge = true;
        // What cannot be had now is replaced by its substitute of the context.
        bool doValidation = false;
        std::string context;
    };

    static Norvex::PayoutTableRewardModel Generate(Norvex::IRewardStrategy &strategy, int32_t count);
    static Norvex::PayoutTableRewardModel Generate(Norvex::IRewardStrategy &strategy, int32_t count,
                                                   const Options &options);
    // Each key once. Every reward starts from the same seed.
    static Norvex::RewardModels ExpandRewards(const Norvex::RewardModels &rewards, int32_t seed,
                                              bool doValidation = false, const std::string &context = {});
    // In the order in which the keys first come.
    static Norvex::RewardModels MergeSameKey(const Norvex::RewardModels &rewards);
    static bool IsRewardValid(const Norvex::RewardModel &reward) { return reward.Quantity > 0 && !reward.Key.empty(); }

    // Denied to every expansion.
    static Keys &RewardBlacklist();
};

}
