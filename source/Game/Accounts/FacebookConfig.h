#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/IFacebookConfig.h"

namespace Tarrowby {

// The reward for connecting to the social network for the first time.
class FacebookConfig final : public Norvex::AbstractConfigRoot, public Norvex::IFacebookConfig {
public:
    std::optional<Norvex::RewardModel> connectionReward;
    std::optional<Norvex::RewardModel> mobileConnectionReward;

    // The reward for this platform, without a fallback to the other platform's.
    const Norvex::RewardModel *ConnectionReward() const override;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookConfig> type);
};

}
