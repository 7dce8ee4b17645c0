#pragma once

#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/IRewardFlowManager.h"

#include "Engine/Rewards/RewardSetData.h"

namespace Tarrowby {

// The configuration of the screen on which rewards come out of a chest.
struct MajorRewardFlowPopupConfig : Norvex::UnifiedRewardPopupConfig, Norvex::IRewardSetDataPopupConfig {
    MajorRewardFlowPopupConfig();
    static void Describe(TypeDescription<MajorRewardFlowPopupConfig> type);

    std::shared_ptr<Norvex::RewardSetData> RewardSetData() const override { return rewardSetData; }
    void SetRewardSetData(std::shared_ptr<Norvex::RewardSetData> data) override { rewardSetData = std::move(data); }
    void CopyFrom(const UnifiedRewardPopupConfig &other) override;

private:
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;
};

using ScriptableUnifiedRewardPopupConfig = ScriptablePopupConfig<Norvex::UnifiedRewardPopupConfig>;
using ScriptableMajorRewardFlowPopupConfig = ScriptablePopupConfig<MajorRewardFlowPopupConfig>;

// A copy of the designer's configuration, with what the source has granted.
std::shared_ptr<Norvex::PopupConfig> CreateRewardPopupConfig(const ScriptableMajorRewardFlowPopupConfig &design,
                                                             Norvex::IRewardSource &source,
                                                             std::shared_ptr<Norvex::RewardSetData> data);

}
