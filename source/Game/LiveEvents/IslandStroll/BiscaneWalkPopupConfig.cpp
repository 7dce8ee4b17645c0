/*
 * Gives the walk's popup config its view type, fills one in for a lost level, and registers the
 * config types with the fields that can be described.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkPopupConfig.h"

#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

BiscaneWalkPopupConfig::BiscaneWalkPopupConfig() { type = CanvasViewType::BISCANE_WALK_POPUP; }

// Defined here rather than beside the interface, whose header only forward-declares PopupConfig.
// The ID ties the popup to this quest. No button or close actions are set here, so a caller that
// needs some has to add them to the result.
std::shared_ptr<Norvex::PopupConfig> IBiscaneWalkQuestModel::NewFailurePopupConfig() const {
    const auto config = std::make_shared<BiscaneWalkPopupConfig>();
    config->ID = Id();
    config->title = "piewalk_quest_fail_title";
    config->descriptionKey = "piewalk_quest_fail_text";
    config->affirmativeKey = "try_again";
    config->showVwIslandBg = config->showTimer = true;
    return config;
}

void BiscaneWalkPopupConfig::Describe(TypeDescription<BiscaneWalkPopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Fields<&BiscaneWalkPopupConfig::title, &BiscaneWalkPopupConfig::affirmativeKey,
                &BiscaneWalkPopupConfig::descriptionKey, &BiscaneWalkPopupConfig::showVwIslandBg,
                &BiscaneWalkPopupConfig::showTimer>();
}
DESCRIBED_EVENT_POPUP(BiscaneWalkPopupConfig)

void BiscaneWalkCompleteRewardPopupConfig::Describe(TypeDescription<BiscaneWalkCompleteRewardPopupConfig> type) {
    type.Base<BoxedRewardPopupConfig>();
}
DESCRIBED_TYPE(BiscaneWalkCompleteRewardPopupConfig, "Tarrowby.BiscaneWalkCompleteRewardPopupConfig")
DESCRIBED_TYPE(ScriptableBiscaneWalkCompleteRewardPopupConfig,
               "Tarrowby.ScriptableBiscaneWalkCompleteRewardPopupConfig")

}
