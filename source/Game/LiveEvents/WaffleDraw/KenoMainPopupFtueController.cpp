/*
 * Runs the tutorial steps shown over the main popup: a guide id and a step index pick which
 * controls are spotlit and which tooltip appears. One shared routine switches off whatever the
 * steps switched on, both at the start and after a step, so a step only has to turn on its own
 * parts. An id that matches no branch shows nothing.
 */
#include "Game/LiveEvents/WaffleDraw/KenoMainPopupFtueController.h"

#include "Game/LiveEvents/WaffleDraw/KenoMainPopup.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A part that SetupFtueStep switches on has to be in this list, or it stays visible after its
// step.
void KenoMainPopupFtueController::HideAll() const {
    for (const Ref<SceneObject> &part :
         {useTicketsTooltip, autoPickTooltip, pointerHand, bonusRewardsTooltip, previousSubmissionsTooltip})
        part->SetActive(false);
}

void KenoMainPopupFtueController::Initialize() const { HideAll(); }

// Has to agree with the branches of SetupFtueStep: Card has steps 0 and 1, other ids have a single
// step.
int32_t KenoMainPopupFtueController::FtueStepCount() const {
    return CurrentFtueId() == KenoGemModel::FTUE::Card ? 2 : 1;
}

void KenoMainPopupFtueController::Say(const Ref<SceneObject> &tooltip) {
    tooltip->SetActive(true);
    AddSpotlight(tooltip.Get());
}

void KenoMainPopupFtueController::SetupFtueStep(const std::string &ftueId, int32_t stepIndex) {
    using FTUE = KenoGemModel::FTUE;
    if (ftueId == FTUE::Card && stepIndex == 0) {
        AddSpotlight(card.Get());
        AddSpotlight(tokensContainer.Get());
        Say(useTicketsTooltip);
    } else if (ftueId == FTUE::Card) {
        // Reached for Card with an index other than 0, which by FtueStepCount means step 1.
        AddContinueButton(autoSelectButton.Get());
        Say(autoPickTooltip);
        ForceTapToSkip();
    } else if (ftueId == FTUE::Submit_Button) {
        AddContinueButton(submitCardButton.Get());
        pointerHand->SetActive(true);
        pointerHandAnimator->SetTrigger("Down");
        AddSpotlight(pointerHand.Get());
    } else if (ftueId == FTUE::Bonus_Rewards) {
        AddSpotlight(bonusRewardsChest.Get());
        Say(bonusRewardsTooltip);
    } else if (ftueId == FTUE::Previously_Marked) {
        AddSpotlight(card.Get());
        Say(previousSubmissionsTooltip);
    }
}

void KenoMainPopupFtueController::CleanupFtueStep(const std::string &, int32_t) { HideAll(); }

void KenoMainPopupFtueController::Describe(TypeDescription<KenoMainPopupFtueController> type) {
    using Self = KenoMainPopupFtueController;
    type.Base<FtueBuilder>()
        .Fields<&Self::popup, &Self::card, &Self::tokensContainer, &Self::useTicketsTooltip, &Self::autoSelectButton,
                &Self::autoPickTooltip, &Self::submitCardButton, &Self::pointerHand, &Self::pointerHandAnimator,
                &Self::bonusRewardsChest, &Self::bonusRewardsTooltip, &Self::previousSubmissionsTooltip>();
}
DESCRIBED_TYPE(KenoMainPopupFtueController, "Tarrowby.KenoMainPopupFtueController")

}
