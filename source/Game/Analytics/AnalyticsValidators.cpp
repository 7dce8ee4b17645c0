/*
 * Defines a rule that passes while the player's cohort module has an active experiment; without
 * that module it fails.
 */
#include "Game/Player/Experiments/ExperimentCohortStorage.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ExperimentCohortValidator, ServiceRule, User &user) {
    auto *const cohort = user.GetModule<ExperimentCohortStorage>();
    return cohort && cohort->ExperimentActive();
}

}
