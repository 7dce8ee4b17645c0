#pragma once

#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// What a new player begins with: a reward for each platform, of which only this one's is read.
class FirstTimeInstallRewardConfig final : public Norvex::AbstractConfigRoot, public Norvex::IRewardSource {
public:
    Signal<FirstTimeInstallRewardConfig> FirstTimeInstallRewardUpdated;

    static std::string_view CurrentPlatformKey();
    // Once for each player, whenever the first session has a reward.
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
