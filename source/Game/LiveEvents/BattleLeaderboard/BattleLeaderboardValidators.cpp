/*
 * Admits the gem start popup while the event is active, until its first showing is recorded, and
 * again on the last step unless eliminated.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/BattleLeaderboard/IBattleLeaderboardModels.h"

namespace Tarrowby {

RULE_VALIDATOR(BattleLeaderboardGemStartSequencedPopupValidator, ValidatedEventRule,
               IBattleLeaderboardGemModel &model) {
    const bool isFinalAhead = model.IsLastStep() && !model.FinalStartPopupSeen() && !model.Eliminated();
    return model.IsActive() && (!model.FirstStartPopupSeen() || isFinalAhead);
}

}
