/*
 * Turns the outcome of a level into points. Loading a level works out in advance what a win, or in
 * the last class a loss, would bring; the result then sets potentialScoreDelta again and reports
 * through AddAndReport or ReportTotal. The win coordinators share one path, OnLevelWon to
 * HandleOnLevelWon to Award, and the derived classes mainly replace Award, which decides by the
 * number of attempts.
 */
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

// --- Wins ---

void SimpleLevelWinProgressCoordinator::Listen(Norvex::BusHandlers &handlers) {
    handlers.Add<LevelLoadComplete>(this, &SimpleLevelWinProgressCoordinator::OnLevelLoadComplete);
    handlers.Add<LevelPreWinEvent>(this, &SimpleLevelWinProgressCoordinator::OnLevelWon);
    handlers.Add<LevelLoseEvent>(this, &SimpleLevelWinProgressCoordinator::OnLevelLost);
    // Leaving a level takes the same path as losing it.
    handlers.Add<LevelQuitEvent>(this, &SimpleLevelWinProgressCoordinator::OnLevelLost);
}

void SimpleLevelWinProgressCoordinator::OnLevelWon() {
    // Drops the value set when the level loaded, so a win that doesn't count leaves 0 behind.
    potentialScoreDelta = 0;
    if (CanMakeProgressOnLevelWin())
        HandleOnLevelWon();
}

void SimpleLevelWinProgressCoordinator::HandleOnLevelWon() {
    // Award is virtual, so derived classes change the points without repeating the reporting. It
    // may return 0, and the total is then still reported.
    potentialScoreDelta = Award();
    AddAndReport(potentialScoreDelta);
}

void SimpleLevelWinProgressCoordinator::OnLevelLost() {
    potentialScoreDelta = 0;
    if (CanMakeProgressOnLevelWin())
        ReportTotal();
}

std::optional<int32_t> SimpleLevelWinProgressCoordinator::Attempts() {
    const ILevelProgressionManager *progression = LevelProgressionManager();
    // Callers must handle a missing progression manager; both versions of Award below then fall
    // back to the default points.
    if (!progression)
        return std::nullopt;
    return progression->CurrentModel().Levels()[progression->CurrentLevel()].Attempts();
}

// --- Wins by their attempt ---

int32_t AttemptLevelWinProgressCoordinator::Award() const {
    const std::optional<int32_t> attempts = Attempts();
    // The limit is inclusive: with maxAttempts at 2, the second attempt still scores and the third
    // gives 0. An unknown attempt number counts as within the limit.
    return attempts && *attempts > maxAttempts ? 0 : DefaultScoreDelta();
}

void BonusLevelWinProgressCoordinator::SetData(const BaseProgressCoordinatorDataContext &context) {
    SimpleLevelWinProgressCoordinator::SetData(context);
    // Award reads the settings, so the points worked out from earlier ones are replaced at once
    // instead of at the next level load.
    RefreshPotentialScoreDelta();
}

int32_t BonusLevelWinProgressCoordinator::Award() const {
    const std::optional<int32_t> attempts = Attempts();
    // The attempt number itself is the settings key. With { "default": 10, "1": 30, "2": 20 }, a
    // third attempt finds no "3" and gives 10.
    return attempts ? GetData<int32_t>(ToText(*attempts), DefaultScoreDelta()) : DefaultScoreDelta();
}

void BonusLevelWinProgressCoordinator::HandleOnLevelWon() {
    // Set before the base call reports the score, so the flag already describes this win. An award
    // equal to the default doesn't set it, and without an attempt number it keeps its old value.
    if (Attempts())
        firstWinMultiplierActive = DefaultScoreDelta() < Award();
    SimpleLevelWinProgressCoordinator::HandleOnLevelWon();
}

// --- Losses ---

void SimpleLevelLoseProgressCoordinatorComponent::Listen(Norvex::BusHandlers &handlers) {
    handlers.Add<LevelLoadComplete>(this, &SimpleLevelLoseProgressCoordinatorComponent::OnLevelLoadComplete);
    handlers.Add<LevelLoseEvent>(this, &SimpleLevelLoseProgressCoordinatorComponent::OnLevelLost);
    handlers.Add<LevelQuitEvent>(this, &SimpleLevelLoseProgressCoordinatorComponent::OnLevelLost);
}

void SimpleLevelLoseProgressCoordinatorComponent::OnLevelLost() {
    potentialScoreDelta = 0;
    // Losses are gated by the same condition as wins; if it fails, nothing is reported and the
    // potential points stay 0.
    if (!CanMakeProgressOnLevelWin())
        return;
    potentialScoreDelta = DefaultScoreDelta();
    AddAndReport(potentialScoreDelta);
}

void SimpleLevelWinProgressCoordinator::Describe(TypeDescription<SimpleLevelWinProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(SimpleLevelWinProgressCoordinator, "Tarrowby.SimpleLevelWinProgressCoordinator")

void AttemptLevelWinProgressCoordinator::Describe(TypeDescription<AttemptLevelWinProgressCoordinator> type) {
    using Self = AttemptLevelWinProgressCoordinator;
    type.Base<SimpleLevelWinProgressCoordinator>().Fields<&Self::maxAttempts, &Self::attemptCoordinatorId>();
}
DESCRIBED_TYPE(AttemptLevelWinProgressCoordinator, "Tarrowby.AttemptLevelWinProgressCoordinator")

void BonusLevelWinProgressCoordinator::Describe(TypeDescription<BonusLevelWinProgressCoordinator> type) {
    type.Base<SimpleLevelWinProgressCoordinator>().Interface<IFirstWinMultiplierTracking>();
}
DESCRIBED_TYPE(BonusLevelWinProgressCoordinator, "Tarrowby.BonusLevelWinProgressCoordinator")

void SimpleLevelLoseProgressCoordinatorComponent::Describe(
    TypeDescription<SimpleLevelLoseProgressCoordinatorComponent> type) {
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(SimpleLevelLoseProgressCoordinatorComponent, "Tarrowby.SimpleLevelLoseProgressCoordinatorComponent")

}
