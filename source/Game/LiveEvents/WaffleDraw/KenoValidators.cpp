/*
 * Three rules that only query the model. Drawing and results share the conditions in IsKenoOver
 * and are told apart by SkipToRewards() alone, so for the same state of the model at most one of
 * them passes.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"

// Decide when the popups of the Waffle Draw open by themselves.
namespace Tarrowby {

RULE_VALIDATOR(KenoStartSequencedPopupValidator, ValidatedEventRule, KenoGemModel &model) {
    return model.IsInvitationDue();
}

static bool IsKenoOver(const KenoGemModel &model) {
    return model.IsActive() && model.TimeValid() && model.ReadyForDrawing();
}
RULE_VALIDATOR(KenoDrawingSequencedPopupValidator, ValidatedEventRule, KenoGemModel &model) {
    return IsKenoOver(model) && !model.SkipToRewards();
}
RULE_VALIDATOR(KenoResultsSequencedPopupValidator, ValidatedEventRule, KenoGemModel &model) {
    return IsKenoOver(model) && model.SkipToRewards();
}

}
