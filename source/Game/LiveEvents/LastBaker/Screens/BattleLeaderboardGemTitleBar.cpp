/*
 * Shows the current day and the remaining time of the event. Initialize fills the day marker once
 * and then follows the second ticker, which refreshes the timer text and the background colour.
 * Cleanup has to be called to leave the ticker again.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemTitleBar.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

void BattleLeaderboardGemTitleBar::Initialize(IBattleLeaderboardGemModel &model) {
    battleLeaderboardGemModel = &model;
    lowTimeProvider = ILowTimeProvider::GetProviderFromModel(&model);
    const bool hasStep = model.CurrentStepTimeLeft() > 0;
    if (stepMarkerContainer)
        stepMarkerContainer->SetActive(hasStep);
    // Steps count from 0, so step 1 with last step 4 is passed to the text as 2 and 5. The last
    // step has its own text without numbers.
    if (stepMarkerContainer && hasStep)
        stepMarkerLabel->SetText(model.IsLastStep() ? Services::Translation()->Translate("battleLeaderboard_finalDay")
                                                    : Services::Translation()->Translate("battleLeaderboard_dayCount",
                                                                                         model.CurrentStep() + 1,
                                                                                         model.LastStep() + 1));
    SecondTicker::Follow({this, &BattleLeaderboardGemTitleBar::HandleOnSecond});
    // Called once by hand, so the bar doesn't show old content until the next tick.
    HandleOnSecond();
}

void BattleLeaderboardGemTitleBar::Cleanup() {
    // Names the same object and method as in Initialize, which identifies the subscription to end.
    SecondTicker::Leave({this, &BattleLeaderboardGemTitleBar::HandleOnSecond});
}

void BattleLeaderboardGemTitleBar::HandleOnSecond() {
    // The ticker may still call after the model is gone.
    if (!battleLeaderboardGemModel)
        return;
    // Without a provider for low time the normal colour is used.
    bgImage->SetColor(lowTimeProvider && lowTimeProvider->IsOnLowTime() ? lowTimeColor : normalColor);
    timerLabel->SetText(TimerText());
}

// Needs a model; HandleOnSecond tests it before calling.
std::string BattleLeaderboardGemTitleBar::TimerText() const {
    const IBattleLeaderboardGemModel &model = *battleLeaderboardGemModel;
    // The timer says "ended" until the player has seen the result of the last step.
    if (!model.SurvivalAcknowledged() || !model.EliminatedAcknowledged())
        return Services::Translation()->Translate("all_ended_allcaps");
    return TimeFormat::MillisecondsToStdHumanReadableWithEnded(model.ShownTimeLeft());
}

void BattleLeaderboardGemTitleBar::Describe(TypeDescription<BattleLeaderboardGemTitleBar> type) {
    using Self = BattleLeaderboardGemTitleBar;
    type.Base<Component>()
        .Fields<&Self::timerLabel, &Self::stepMarkerContainer, &Self::stepMarkerLabel, &Self::bgImage,
                &Self::normalColor, &Self::lowTimeColor>();
}
DESCRIBED_TYPE(BattleLeaderboardGemTitleBar, "Tarrowby.BattleLeaderboardGemTitleBar")

}
