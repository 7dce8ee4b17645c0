/*
 * Reads two optional rewards from the configuration, one for mobile devices and one for other
 * platforms, and hands out the one that fits the running platform.
 */
#include "Game/Accounts/FacebookConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/OfferingRootHandler.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

const RewardModel *FacebookConfig::ConnectionReward() const {
    // Bound by reference, since the result points into this object; the address of a local copy
    // would dangle. Null means that no reward is configured.
    const std::optional<RewardModel> &reward = Platform::IsMobile ? mobileConnectionReward : connectionReward;
    return reward ? &*reward : nullptr;
}

void FacebookConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("connectionReward", connectionReward)
        .Read("mobileConnectionReward", mobileConnectionReward);
}

void FacebookConfig::Describe(TypeDescription<FacebookConfig> type) {
    type.Interface<IFacebookConfig>().Mark(ConfigRootAttribute{"facebook"});
}
using FacebookConfigHandler = OfferingRootHandler<FacebookConfig, IFacebookConfig>;
DESCRIBED_TYPE(FacebookConfig, "Tarrowby.FacebookConfig")
DESCRIBED_TYPE(FacebookConfigHandler, "Tarrowby.FacebookConfigHandler")

}
