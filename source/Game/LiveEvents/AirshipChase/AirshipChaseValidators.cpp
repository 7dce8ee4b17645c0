#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChaseGemPvpModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(AirshipChaseGemPvpProgressSequencedPopupValidator, ValidatedEventRule, IAirshipChaseGemPvpModel &model) {
    return model.IsForceClaimActive();
}

}
