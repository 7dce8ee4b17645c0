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
    const int32_t current = model.CurrentStep(), last = model.LastStep();
    if (stepMarkerContainer)
        stepMarkerContainer->SetActive(last >= current);
    if (stepMarkerContainer && last >= current)
        stepMarkerLabel->SetText(model.IsLastStep() ? Services::Translation()->Translate("battleLeaderboard_finalDay")
                                                    : Services::Translation()->Translate("battleLeaderboard_dayCount",
                                                                                         current + 1, last + 1));
    Cleanup();
    ServiceRef<SecondTicker>()->OnSecond.Add(Delegate(this, &BattleLeaderboardGemTitleBar::HandleOnSecond));
    HandleOnSecond();
}

void BattleLeaderboardGemTitleBar::Cleanup() {
    ServiceRef<SecondTicker>()->OnSecond.Remove(Delegate(this, &BattleLeaderboardGemTitleBar::HandleOnSecond));
}

void BattleLeaderboardGemTitleBar::HandleOnSecond() {
    if (!battleLeaderboardGemModel)
        return;
    bgImage->SetColor(lowTimeProvider && lowTimeProvider->IsOnLowTime() ? lowTimeColor : normalColor);
    timerLabel->SetText(TimerText());
}

std::string BattleLeaderboardGemTitleBar::TimerText() const {
    const IBattleLeaderboardGemModel &model = *battleLeaderboardGemModel;
    // The result of a step waits to be shown.
    if (!model.SurvivalAcknowledged() || !model.EliminatedAcknowledged())
        return Services::Translation()->Translate("all_ended_allcaps");
    if (model.Eliminated() || model.CachedPlayerFacingState() == PlayerFacingStates::LOCKED)
        return TimeFormat::MillisecondsToStdHumanReadableWithEnded(model.LeaderboardEventTimeLeft());
    return TimeFormat::MillisecondsToStandardizedHumanReadable(model.CurrentStepTimeLeft());
}

void BattleLeaderboardGemTitleBar::Describe(TypeDescription<BattleLeaderboardGemTitleBar> type) {
    using Self = BattleLeaderboardGemTitleBar;
    type.Base<Component>()
        .Fields<&Self::timerLabel, &Self::stepMarkerContainer, &Self::stepMarkerLabel, &Self::bgImage,
                &Self::normalColor, &Self::lowTimeColor>();
}
DESCRIBED_TYPE(BattleLeaderboardGemTitleBar, "Tarrowby.BattleLeaderboardGemTitleBar")

}
