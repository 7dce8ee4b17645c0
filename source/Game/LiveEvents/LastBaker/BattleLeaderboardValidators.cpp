#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

RULE_VALIDATOR(BattleLeaderboardGemStartSequencedPopupValidator, ValidatedEventRule,
               IBattleLeaderboardGemModel &model) {
    // Whether he is out is only known once the day before has been judged.
    const bool isFinalAhead = model.IsLastStep() && !model.FinalStartPopupSeen() &&
                              model.LastEvaluatedEliminationStep() >= model.CurrentStep() - 1;
    return model.IsActive() && !model.Eliminated() && (!model.FirstStartPopupSeen() || isFinalAhead);
}

// It has something to tell that the player hasn't seen, or a prize for him. Who has never taken part isn't told.
RULE_VALIDATOR(BattleLeaderboardGemResultSequencedPopupValidator, ValidatedEventRule,
               IBattleLeaderboardGemModel &model) {
    return model.SubmittedScore() &&
           (model.HasUnclaimedRewardsNow() || !model.SurvivalAcknowledged() || !model.EliminatedAcknowledged());
}

}
