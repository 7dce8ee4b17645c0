#include "Game/Configuration/RewardFlowConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

const RewardFlowConfig &RewardFlowConfig::Current() {
    static const RewardFlowConfig defaults;
    const auto service = Norvex::Services::Config();
    const RewardFlowConfig *root = service ? service->Get<RewardFlowConfig>() : nullptr;
    return root ? *root : defaults;
}

void RewardFlowConfig::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    reader.Read("defaultRewardFlow", defaultRewardFlow);
    const Value *set = reader.Find("containerSet");
    ContainerSetKey = set && !set->IsNull() ? Convert<std::string>(*set) : RewardFlowConfig().ContainerSetKey;
    reader.Read("rewardFlowVfx", rewardFlowVfx).Read("coinRewardFlowVfx", coinRewardFlowVfx);
}

void RewardFlowConfig::Describe(TypeDescription<RewardFlowConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"rewardFlow"});
}
DESCRIBED_TYPE(RewardFlowConfig, "Tarrowby.RewardFlowConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<RewardFlowConfig>, "Tarrowby.RewardFlowConfigHandler")

}
