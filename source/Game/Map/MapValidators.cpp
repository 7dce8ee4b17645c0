/*
 * Defines a rule that holds while the level progression reports no active side content.
 */
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(MapIdleValidator, ServiceRule, ILevelProgressionManager &progression) {
    return !progression.IsSideContentActive();
}

}
