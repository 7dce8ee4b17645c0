/*
 * Conditions on the word event's model, built only from the model's own answers, with nothing
 * stored here. The any-win and first-win rules split on OnlyProgressOnFirstWin, so at most one of
 * them holds at a time.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(HintWordsIsTaskActiveValidator, EventModelRule, IHintWordsQuestModel &model) {
    return !model.IsTaskTerminated();
}

RULE_VALIDATOR(HintWordsAnyWinValidator, ValidatedEventRule, IHintWordsQuestModel &model) {
    return model.IsActive() && !model.OnlyProgressOnFirstWin() && model.CanMakeProgressOnLevelWin();
}

RULE_VALIDATOR(HintWordsOnlyFirstWinValidator, ValidatedEventRule, IHintWordsQuestModel &model) {
    return model.IsActive() && model.OnlyProgressOnFirstWin() && model.CanMakeProgressOnLevelWin();
}

// Turns false as soon as the bonus runs or the state is END, even if the event is still active.
RULE_VALIDATOR(HintWordsBonusPopupValidator, ValidatedEventRule, IHintWordsQuestModel &model) {
    return model.IsActive() && model.CanActivateBonus() && model.BonusAvailable() && !model.BonusActivated() &&
           model.CurrentState() != PlayerFacingStates::END;
}

RULE_VALIDATOR(HintWordsLastChanceValidator, ValidatedEventRule, IHintWordsQuestModel &model) {
    return model.HasLastChance();
}

}
