/*
 * Decides whether the popups for starting the event and for activating its timed bonuses may
 * appear.
 */
#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ColorScrambleBonusSequencedPopupValidator, ValidatedEventRule, IColorScrambleGemModel &model) {
    const MultiTimedEventBonusComponent *bonuses = model.TimedBonuses();
    // TimedBonuses may return null, so that test has to precede the call on it.
    return model.IsActive() && model.CurrentState() != PlayerFacingStates::END && bonuses &&
           bonuses->CanActivateBonuses();
}

RULE_VALIDATOR(ColorScrambleStartSequencedPopupValidator, ValidatedEventRule, IColorScrambleGemModel &model) {
    return model.CanSurfaceStartPopupInMapIdle();
}

}
