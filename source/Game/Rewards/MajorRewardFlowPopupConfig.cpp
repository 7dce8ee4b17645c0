/*
 * Sets up the configuration of the major reward popup, which carries reward set data besides the
 * rewards. CreateRewardPopupConfig copies a design and lets the reward flow manager fill the copy.
 */
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

MajorRewardFlowPopupConfig::MajorRewardFlowPopupConfig() {
    type = CanvasViewType::MAJOR_REWARD_FLOW_POPUP;
    useOverlay = false;
}

void MajorRewardFlowPopupConfig::CopyFrom(const UnifiedRewardPopupConfig &other) {
    UnifiedRewardPopupConfig::CopyFrom(other);
    // Another kind of configuration has no such data, and then the data already held here stays.
    // The pointer is copied, so both configurations share one object.
    if (const auto withData = dynamic_cast<const IRewardSetDataPopupConfig *>(&other))
        rewardSetData = withData->RewardSetData();
}

std::shared_ptr<PopupConfig> CreateRewardPopupConfig(const ScriptableMajorRewardFlowPopupConfig &design,
                                                     IRewardSource &source, std::shared_ptr<RewardSetData> data) {
    // Works on a copy, so that one source's rewards don't end up in the design, which other popups
    // may use too.
    const std::shared_ptr<MajorRewardFlowPopupConfig> config = CopyOf(design)->Data();
    const ServiceRef<IRewardFlowManager> rewards;
    rewards->SetPopupRewards(*config, {&source});
    rewards->SetPopupRewardSetData(*config, {&source}, std::move(data));
    return config;
}

void MajorRewardFlowPopupConfig::Describe(TypeDescription<MajorRewardFlowPopupConfig> type) {
    type.Base<UnifiedRewardPopupConfig>();
}
DESCRIBED_TYPE(MajorRewardFlowPopupConfig, "Tarrowby.MajorRewardFlowPopupConfig")
DESCRIBED_TYPE(ScriptableUnifiedRewardPopupConfig, "Tarrowby.ScriptableUnifiedRewardPopupConfig")
DESCRIBED_TYPE(ScriptableMajorRewardFlowPopupConfig, "Tarrowby.ScriptableMajorRewardFlowPopupConfig")

}
