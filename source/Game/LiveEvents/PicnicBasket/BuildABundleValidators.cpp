/*
 * Passes once the views reach the threshold: with 3, two views fail and three pass.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundleQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BuildABundleThresholdValidator, EventModelRule, BuildABundleQuestModel &model) {
    return model.ThresholdCount() >= model.SaleThreshold();
}

}
