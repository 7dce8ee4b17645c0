/*
 * Lets rules ask the box service whether the player owns boxes and whether a popup may come up
 * now.
 */
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

// Enabled() alone isn't enough, as it can also hold for a player without boxes who can earn one.
RULE_VALIDATOR(FomoBoxOwnedValidator, ServiceRule, IFomoBoxService &boxes) {
    return boxes.Enabled() && !boxes.OwnedBoxes().empty();
}

RULE_VALIDATOR(FomoBoxMainPostLoseSequencedPopupValidator, ServiceRule, IFomoBoxService &boxes) {
    return boxes.CanSurfaceMainPopupPostLose();
}

RULE_VALIDATOR(FomoBoxMainPostWinSequencedPopupValidator, ServiceRule, IFomoBoxService &boxes) {
    return boxes.CanSurfaceMainPopupPostWin();
}

RULE_VALIDATOR(FomoBoxStartSequencedPopupValidator, ServiceRule, IFomoBoxService &boxes) {
    return boxes.CanSurfaceStartPopupInMapIdle();
}

}
