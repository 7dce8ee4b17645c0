#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/PicnicBasket/IBuildABundleQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(BuildABundleThresholdValidator, EventModelRule, IBuildABundleQuestModel &model) {
    return model.ThresholdCount() >= model.SaleThreshold();
}

}
