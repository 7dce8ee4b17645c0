/*
 * Answers two yes-or-no questions for event rules: whether the night model has a forced claim
 * active, and whether the next try at the current level would earn trophies in a day race.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(AirshipChaseGemPvpProgressSequencedPopupValidator, ValidatedEventRule, AirshipChaseGemPvpModel &model) {
    return model.IsForceClaimActive();
}

// For the card before a level: true if a win at the next attempt earns trophies.
RULE_VALIDATOR(AirshipChaseNextAttemptValidator, EventModelRule, AirshipChasePVPModel &race) {
    // Attempts count from 1: with no failures the first is rated, after two failures the third.
    // The difficulty also enters the lookup, while crownType is filled in but not used.
    const ServiceRef<ILevelDataPayload> level;
    const int32_t lost = ServiceRef<ILevelProgressionManager>()->Levels()[level->CurrentLevel()].FailedAttemptsToWin();
    std::string crownType;
    return race.GetNumTrophiesForAttempt(lost + 1, level->DifficultyIndicator(), crownType) > 0;
}

}
