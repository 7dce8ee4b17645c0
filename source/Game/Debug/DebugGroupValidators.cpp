/*
 * Holds while the level manager has a state module and that module reports a loaded level; without
 * the module it fails.
 */
#include "Game/Levels/LevelManager.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

RULE_VALIDATOR(CurrentLevelDebugGroupValidator, ServiceRule, MatchGame::ILevelManager &levels) {
    const LevelStateManager *state = levels.GetModule<LevelStateManager>();
    return state && state->IsLevelLoaded();
}

}
