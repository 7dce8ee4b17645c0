/*
 * Passes the rule once the model's threshold count has reached its sale threshold, equality
 * included.
 */
#include "Game/LiveEvents/BuildABundle/IBuildABundleQuestModel.h"
#include "Game/LiveEvents/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BuildABundleThresholdValidator, EventModelRule, IBuildABundleQuestModel &model) {
    return model.ThresholdCount() >= model.SaleThreshold();
}

}
