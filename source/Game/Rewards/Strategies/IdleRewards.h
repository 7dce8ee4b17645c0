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

// The last resort, for keys that nobody knows. It has a picture for every name.
class NoOpRewardStrategy final : public NoOpReward {
public:
    WeakReference GetAsset(std::string_view assetKey) const override;
    static void Describe(TypeDescription<NoOpRewardStrategy> type);

private:
    WeakReference fallbackAsset;
};

// An entry of a table whose rewards are worked out by code: by a described method that takes the count and answers with
// RewardModels. Its class is a service, or one that can be made without parameters.
class DynamicReward final : public NoOpReward {
public:
    using NoOpReward::Generate;
    // None where there is no such method, or it fails.
    std::optional<Norvex::RewardModels> Generate(int32_t count) const;

    static void Describe(TypeDescription<DynamicReward> type);

private:
    std::string serviceType;
    std::string typeNamespace;
    // The module; may be empty.
    std::string assemblyName;
    std::string funcName;
};

}
