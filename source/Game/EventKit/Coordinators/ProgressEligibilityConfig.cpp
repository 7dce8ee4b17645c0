/*
 * Decides whether the level being played counts for an event, from the level data and the player's
 * progression, which it asks for anew at each call. With a config, the progression's type has to
 * be in the asset's list.
 */
#include "Game/EventKit/Coordinators/ProgressEligibilityConfig.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::ServiceRef;

bool ProgressEligibilityConfig::IsWorldTypeAllowed(int32_t worldType) const {
    return std::ranges::find(_allowedWorldTypes, worldType) != _allowedWorldTypes.end();
}

bool CountsForProgress(const ProgressEligibilityConfig *config, bool latestDefaultProgressionOnly) {
    if (!config && !latestDefaultProgressionOnly)
        return true;
    const ServiceRef<ILevelDataPayload> level;
    // An older level played again stops here, with or without a config.
    if (level->CurrentLevel() != level->UnlockedLevel())
        return false;
    const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    // A missing progression manager means no with a config, since there is no world type to check,
    // but yes without one.
    if (config)
        return progression && config->IsWorldTypeAllowed(progression->Type());
    return !progression || !progression->IsSideContentActive();
}

void ProgressEligibilityConfig::Describe(TypeDescription<ProgressEligibilityConfig> type) {
    type.Base<DataAsset>().Fields<&ProgressEligibilityConfig::_allowedWorldTypes>();
}
DESCRIBED_TYPE(ProgressEligibilityConfig, "Tarrowby.ProgressEligibilityConfig")

}
