#pragma once

#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// The reward that a new player begins with. Each platform has its own, and only that of this platform is read.
class FirstTimeInstallRewardConfig final : public Norvex::AbstractConfigRoot, public Norvex::IRewardSource {
public:
    Signal<FirstTimeInstallRewardConfig> FirstTimeInstallRewardUpdated;

    static std::string_view CurrentPlatformKey();
    // Grants a new player the reward, once. If the configuration has none yet, further calls in the first session try
    // again.
    void ApplyFirstTimeInstallReward();

    std::optional<std::string> Id() const override { return "Initial"; }
    std::optional<std::string> DisplayName() const override { return ""; }
    std::string Context() const override { return {}; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FirstTimeInstallRewardConfig> type);

private:
    Norvex::RewardModel firstTimeInstallReward;
};

}
