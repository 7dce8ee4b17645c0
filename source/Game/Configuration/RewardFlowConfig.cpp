/*
 * Reads how rewards are presented from the root "rewardFlow" and gives callers one place to ask
 * for it. Current() looks the object up at each call and falls back to the class's own defaults,
 * so callers needn't test for null.
 */
#include "Game/Configuration/RewardFlowConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

const RewardFlowConfig &RewardFlowConfig::Current() {
    // Static, because a reference to it is returned and has to outlive the call.
    static const RewardFlowConfig defaults;
    const auto service = Norvex::Services::Config();
    // Null in two cases: there is no configuration service, or Get() returns null for this root.
    const RewardFlowConfig *root = service ? service->Get<RewardFlowConfig>() : nullptr;
    return root ? *root : defaults;
}

void RewardFlowConfig::FromObject(const Value &value) {
    const RewardFlowConfig defaults;
    // The two flags at the end are read without a fallback. The other five settings get theirs
    // from a new object, such as 0.2 seconds for the tween.
    Norvex::ConfigReader(value)
        .ReadDefaulted("defaultRewardFlow", defaultRewardFlow, defaults.defaultRewardFlow)
        .ReadDefaulted("containerSet", ContainerSetKey, defaults.ContainerSetKey)
        .ReadDefaulted("minorURFTweenDurationSeconds", MinorURFTweenDuration, defaults.MinorURFTweenDuration)
        .ReadDefaulted("minorURFTweenSizePercentIncrease", MinorURFTweenSizePctIncrease,
                       defaults.MinorURFTweenSizePctIncrease)
        .ReadDefaulted("minorURFPopSizePercentIncrease", MinorURFPopSizePctIncrease,
                       defaults.MinorURFPopSizePctIncrease)
        .Read("rewardFlowVfx", rewardFlowVfx)
        .Read("coinRewardFlowVfx", coinRewardFlowVfx);
}

void RewardFlowConfig::Describe(TypeDescription<RewardFlowConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"rewardFlow"});
}
DESCRIBED_TYPE(RewardFlowConfig, "Tarrowby.RewardFlowConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<RewardFlowConfig>, "Tarrowby.RewardFlowConfigHandler")

}
