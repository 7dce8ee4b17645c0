#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

RULE_VALIDATOR(BattleLeaderboardGemStartSequencedPopupValidator, ValidatedEventRule,
               IBattleLeaderboardGemModel &model) {
    // Whether the player is out is only known once the previous step has been judged.
    const bool isFinalAhead = model.IsLastStep() && !model.FinalStartPopupSeen() &&
                              model.LastEvaluatedEliminationStep() >= model.CurrentStep() - 1;
    return model.IsActive() && !model.Eliminated() && (!model.FirstStartPopupSeen() || isFinalAhead);
}

// True if the player has taken part, and has a result that he hasn't seen or a prize to claim.
RULE_VALIDATOR(BattleLeaderboardGemResultSequencedPopupValidator, ValidatedEventRule,
               IBattleLeaderboardGemModel &model) {
    return model.SubmittedScore() &&
           (model.HasUnclaimedRewardsNow() || !model.SurvivalAcknowledged() || !model.EliminatedAcknowledged());
}

}
