/*
 * Builds the steps of the shop window's guides out of tooltips, pointing hands, spotlights and
 * continue buttons. FtueStepCount fixes how many steps a guide has, SetupFtueStep dresses the
 * requested one through Say, Point and LightCurrentRow, and CleanupFtueStep hides the tooltips and
 * hands again. Setup only switches parts on, so a step relies on the hiding done by Initialize or
 * by the cleanup before it.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopupFtueController.h"

#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopup.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ColorScrambleMainPopupFtueController::HideAll() const {
    for (const Ref<SceneObject> &part : {topTooltip, centerTooltip, bottomTooltip, topPointerHand, bottomPointerHand})
        part->SetActive(false);
}

void ColorScrambleMainPopupFtueController::Initialize() {
    HideAll();
    SetTapToContinueTextEnabled(false);
    SetSpriteRendererSpotlightsEnabled(true);
}

// The five intro steps match the indices 0 to 4 handled in SetupFtueStep, so a step added there
// needs this number raised too.
int32_t ColorScrambleMainPopupFtueController::FtueStepCount() const {
    return CurrentFtueId() == ColorScrambleGemModel::FTUE::Intro ? 5 : 1;
}

void ColorScrambleMainPopupFtueController::Say(const Ref<SceneObject> &tooltip, const Ref<Label> &text,
                                               std::string_view key) {
    tooltip->SetActive(true);
    text->SetText(Norvex::Services::Translation()->Translate(key));
    AddSpotlight(tooltip.Get());
}

void ColorScrambleMainPopupFtueController::Point(const Ref<SceneObject> &hand, const Ref<Animator> &handAnimator,
                                                 NameHash trigger, int32_t sortingOffset) {
    // Switched on before the trigger is set, because HideAll has left the hand inactive.
    hand->SetActive(true);
    handAnimator->SetTrigger(trigger);
    AddSpotlight(hand.Get(), sortingOffset);
}

void ColorScrambleMainPopupFtueController::LightCurrentRow() {
    // Null while the lowest row is scrolled out of sight; the step then goes on without a
    // spotlight on it.
    if (const ColorScrambleShelfRow *row = popup->TryGetCurrentGuess())
        AddSpotlight(row->Host());
}

void ColorScrambleMainPopupFtueController::SetupFtueStep(const std::string &ftueId, int32_t stepIndex) {
    const auto sayBelow = [this](std::string_view key) { Say(bottomTooltip, bottomTooltipText, key); };
    if (ftueId == ColorScrambleGemModel::FTUE::Fail) {
        sayBelow(TRY_AGAIN_KEY);
        LightCurrentRow();
    } else if (ftueId == ColorScrambleGemModel::FTUE::Success) {
        sayBelow(KEEP_GOING_KEY);
        AddSpotlight(selectionArea.Get());
    } else if (ftueId != ColorScrambleGemModel::FTUE::Intro) {
        // An id outside the three guides shows nothing, though FtueStepCount still answers 1 for
        // it.
        return;
    } else if (stepIndex == 0) {
        sayBelow(HELP_GRANDPA_KEY);
        AddSpotlight(selectionArea.Get());
        LightCurrentRow();
    } else if (stepIndex == 1) {
        Say(topTooltip, topTooltipText, NEED_POTS_KEY);
        AddSpotlight(tokenCounter.Get());
        Point(topPointerHand, topPointerHandAnimator, "Up", 0);
    } else if (stepIndex == 2) {
        sayBelow(PLACE_POT_KEY);
        AddSpotlight(selectionArea.Get());
        Point(bottomPointerHand, bottomPointerHandAnimator, "Down", 11);
        // Every slot's button is added, so the player is free to choose which cupcake to tap.
        for (Button *button : popup->GetSelectionRow().GetSlotButtons())
            AddContinueButton(button);
    } else if (stepIndex == 3) {
        sayBelow(RETURN_POT_KEY);
        LightCurrentRow();
        if (const ColorScrambleShelfRow *row = popup->TryGetCurrentGuess())
            AddContinueButton(row->GetRowButton());
    } else if (stepIndex == 4) {
        Say(centerTooltip, centerTooltipText, FIND_PATTERN_KEY);
        AddSpotlight(reward.Get());
    }
}

// Needs neither id nor index, since hiding all five parts undoes what Say and Point switched on in
// whichever step.
void ColorScrambleMainPopupFtueController::CleanupFtueStep(const std::string &, int32_t) { HideAll(); }

void ColorScrambleMainPopupFtueController::Describe(TypeDescription<ColorScrambleMainPopupFtueController> type) {
    using Self = ColorScrambleMainPopupFtueController;
    // The reward field has a Field call of its own because it alone is described with an explicit
    // string.
    type.Base<FtueBuilder>()
        .Fields<&Self::popup, &Self::topTooltip, &Self::topTooltipText, &Self::centerTooltip, &Self::centerTooltipText,
                &Self::bottomTooltip, &Self::bottomTooltipText, &Self::topPointerHand, &Self::topPointerHandAnimator,
                &Self::bottomPointerHand, &Self::bottomPointerHandAnimator, &Self::tokenCounter>()
        .Field<&Self::reward>("register")
        .Fields<&Self::selectionArea>();
}
DESCRIBED_TYPE(ColorScrambleMainPopupFtueController, "Tarrowby.ColorScrambleMainPopupFtueController")

}
