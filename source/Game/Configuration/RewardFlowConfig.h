#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// How rewards are presented.
class RewardFlowConfig : public Norvex::AbstractConfigRoot {
public:
    // The usual popup for rewards: "unifiedRewardFlow" shows one after the other, "majorRewardFlow" all at once.
    std::string defaultRewardFlow = "unifiedRewardFlow";
    // The name of the set of chests.
    std::string ContainerSetKey = "defaultContainerSet";
    // How many seconds a small chest flies up before it pops, and by how many percent it grows meanwhile.
    float MinorURFTweenDuration = 0.2f;
    int32_t MinorURFTweenSizePctIncrease = 0;
    int32_t MinorURFPopSizePctIncrease = 25;
    // Sparkles on rewards, and other ones on coins.
    bool rewardFlowVfx = false;
    bool coinRewardFlowVfx = false;

    // Returns the defaults if there is no configuration.
    static const RewardFlowConfig &Current();

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<RewardFlowConfig> type);
};

}
