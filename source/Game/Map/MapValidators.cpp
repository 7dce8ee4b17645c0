#include "Game/Player/LevelProgression.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(MapIdleValidator, ServiceRule, ILevelProgressionManager &progression) {
    return !progression.IsSideContentActive();
}

}
