/*
 * Two rules tell whether the bonus popup and the start popup may be shown, by asking the event's
 * model.
 */
#include "Game/LiveEvents/ColorScramble/IColorScrambleGemModel.h"
#include "Game/LiveEvents/Components/MultiTimedEventBonusComponent.h"
#include "Game/LiveEvents/EventValidators.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(ColorScrambleBonusSequencedPopupValidator, ValidatedEventRule, IColorScrambleGemModel &model) {
    const MultiTimedEventBonusComponent *bonuses = model.TimedBonuses();
    // TimedBonuses may be null, so it is tested before use; an event without bonuses fails the
    // rule.
    return model.IsActive() && model.CurrentState() != PlayerFacingStates::END && bonuses &&
           bonuses->CanActivateBonuses();
}

RULE_VALIDATOR(ColorScrambleStartSequencedPopupValidator, ValidatedEventRule, IColorScrambleGemModel &model) {
    return model.CanSurfaceStartPopupInMapIdle();
}

}
