/*
 * Three event rules that ask the event's model whether a popup may show. Each passes the model's
 * answer on unchanged, so the conditions themselves belong in the model and not here.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(SuperRainbowCakeFtuePreLevelPopupValidator, ValidatedEventRule, ISuperRainbowCakeQuestModel &model) {
    return model.CanShowFtueOnPreLevelPopup();
}

RULE_VALIDATOR(SuperRainbowCakePortalCloseMapEntryPopupValidator, ValidatedEventRule,
               ISuperRainbowCakeQuestModel &model) {
    return model.CanShowPortalCloseOnMapEntry();
}

RULE_VALIDATOR(SuperRainbowCakeUnlockMapEntryPopupValidator, ValidatedEventRule, ISuperRainbowCakeQuestModel &model) {
    return model.CanShowUnlockOnMapEntry();
}

}
