#include "Game/Analytics/IExperimentCohortStorage.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ExperimentCohortValidator, ServiceRule, IExperimentCohortStorage &cohort) {
    return cohort.ExperimentActive();
}

}
