#pragma once

#include "Engine/Rewards/RewardModel.h"

namespace Norvex {

// A reward in the backend's form: {"type": "Coins", "amount": 50}.
struct RewardInfoData final : RewardModel {
    using RewardModel::RewardModel;

    const std::string &Type() const { return Key; }
    int32_t Amount() const { return Quantity; }

    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
    void FromObject(const Value &value) override;
};

// The "rewards" of a quest or competition: a list, or a dictionary whose keys are ignored.
class RewardInfo : public IFromObject {
public:
    virtual const std::vector<RewardInfoData> &Rewards() const { return rewards; }
    void SetRewards(std::vector<RewardInfoData> newRewards) { rewards = std::move(newRewards); }

    void FromObject(const Value &value) override;

private:
    std::vector<RewardInfoData> rewards;
};

}
