/*
 * Reads and prints rewards that carry a weight, and picks an index in proportion to the weights.
 */
#include "Engine/Rewards/WeightedRewardModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void WeightedRewardModel::FromObject(const Value &value) {
    RewardModel::FromObject(value);
    ConfigReader(value).Read("weight", weight).Read("repeatable", repeatable);
}

std::string WeightedRewardModel::ToString() const {
    return Format("{0}: {1}; WT: {2}; RP: {3}", Key, Quantity, weight, repeatable);
}

void WeightedRewardModel::Describe(TypeDescription<WeightedRewardModel> type) {
    type.Base<RewardModel>().Field<&WeightedRewardModel::weight>("weight").Field<&WeightedRewardModel::repeatable>(
        "repeatable");
}

// With weights 2, 0 and 3, the running sum is 2, 2, 5: rolls 0 and 1 give index 0, rolls 2 to 4
// give index 2, and 5 gives null. Negative weights count as 0, and the 64-bit sum can't overflow
// where 32 bits could.
std::optional<size_t> PickByWeight(std::span<const int32_t> weights, int32_t roll) {
    int64_t reached = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        reached += std::max(weights[i], 0);
        if (roll < reached)
            return i;
    }
    return std::nullopt;
}

}
