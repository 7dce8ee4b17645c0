#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <span>

namespace Norvex {

// An entry that is drawn at random. Only weights of 1 or more are ever drawn.
class IWeight {
public:
    virtual ~IWeight() = default;
    virtual int32_t Weight() const = 0;
};

class IRepeatableReward {
public:
    virtual ~IRepeatableReward() = default;
    // Whether the reward may come more than once when several are drawn together.
    virtual bool Repeatable() const = 0;
};

struct WeightedRewardModel : RewardModel, IWeight, IRepeatableReward {
    WeightedRewardModel() = default;
    WeightedRewardModel(RewardModel reward, int32_t weight, bool repeatable = true)
        : RewardModel(std::move(reward)), weight(weight), repeatable(repeatable) {}

    int32_t Weight() const override { return weight; }
    bool Repeatable() const override { return repeatable; }

    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
    void FromObject(const Value &value) override;
    std::string ToString() const override;
    static void Describe(TypeDescription<WeightedRewardModel> type);

    int32_t weight = 0;
    bool repeatable = true;
};

// Picks an index by weight, for a random roll from 0 to below the sum of the weights. Returns null for a higher roll.
std::optional<size_t> PickByWeight(std::span<const int32_t> weights, int32_t roll);

}
