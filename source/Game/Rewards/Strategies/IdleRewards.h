#pragma once

#include "Engine/Rewards/RewardStrategy.h"

// Strategies that neither grant nor announce anything.
namespace Tarrowby {

class NoOpReward : public Norvex::RewardStrategy {
public:
    using RewardStrategy::Apply;
    void Apply(int32_t, Norvex::IRewardSource *, Norvex::RewardModels &) override {}

    static void Describe(TypeDescription<NoOpReward> type);
};

// The fallback for unknown reward keys. For an unknown asset key, GetAsset returns `fallbackAsset`.
class NoOpRewardStrategy final : public NoOpReward {
public:
    WeakReference GetAsset(std::string_view assetKey) const override;
    static void Describe(TypeDescription<NoOpRewardStrategy> type);

private:
    WeakReference fallbackAsset;
};

// Lets a payout table pay rewards that code calculates: a described method, which takes the quantity and returns
// RewardModels. Its class is a service, or has a default constructor.
class DynamicReward final : public NoOpReward {
public:
    using NoOpReward::Generate;
    // Returns the rewards that the method `funcName` calculates, or nullopt if it is missing or fails.
    std::optional<Norvex::RewardModels> Generate(int32_t count) const;

    static void Describe(TypeDescription<DynamicReward> type);

private:
    std::string serviceType;
    std::string typeNamespace;
    // The module of the method's class; may be empty.
    std::string assemblyName;
    std::string funcName;
};

}
