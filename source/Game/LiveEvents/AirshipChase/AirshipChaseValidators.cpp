#include "Game/LiveEvents/AirshipChase/IAirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(AirshipChaseGemPvpProgressSequencedPopupValidator, ValidatedEventRule, IAirshipChaseGemPvpModel &model) {
    return model.IsForceClaimActive();
}

}
