#pragma once

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PayoutTable.h"

#include <set>

namespace Tarrowby {

// Turns a reward into the plain rewards that it stands for, through tables and dynamic rewards of any depth. Nothing is
// granted. With a quantity of 3, a list table pays each entry three times, and a weighted table usually draws three
// times.
class NestedPayoutUtil {
public:
    using Keys = std::set<std::string>;

    struct Options {
        int32_t seed = Norvex::IRewardService::UNSEEDED;
        // Keys that tables don't pay, except as their default payout.
        Keys rewardBlacklist;
        // Whether to merge rewards with the same key.
        bool doMerge = true;
        // Whether to replace rewards that can't be had now by their fallbacks, which can depend on the context.
        bool doValidation = false;
        std::string context;
    };

    static Norvex::PayoutTableRewardModel Generate(Norvex::IRewardStrategy &strategy, int32_t count);
    static Norvex::PayoutTableRewardModel Generate(Norvex::IRewardStrategy &strategy, int32_t count,
                                                   const Options &options);
    // Returns the rewards, with each payout table among them replaced by what it pays. Each table starts from the same
    // seed. Amounts of the same key are added up.
    static Norvex::RewardModels ExpandRewards(const Norvex::RewardModels &rewards, int32_t seed,
                                              bool doValidation = false, const std::string &context = {});
    // Merges rewards with the same key, in the order in which the keys first occur.
    static Norvex::RewardModels MergeSameKey(const Norvex::RewardModels &rewards);
    static bool IsRewardValid(const Norvex::RewardModel &reward) { return reward.Quantity > 0 && !reward.Key.empty(); }

    // Like Options::rewardBlacklist, but for every call of Generate and ExpandRewards.
    static Keys &RewardBlacklist();
};

}
