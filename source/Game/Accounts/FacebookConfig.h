#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/IFacebookConfig.h"

namespace Tarrowby {

// The thanks for connecting to the social network for the first time.
class FacebookConfig final : public Norvex::AbstractConfigRoot, public Norvex::IFacebookConfig {
public:
    std::optional<Norvex::RewardModel> connectionReward;
    std::optional<Norvex::RewardModel> mobileConnectionReward;

    // That of this platform; the other one never stands in.
    const Norvex::RewardModel *ConnectionReward() const override;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookConfig> type);
};

}
