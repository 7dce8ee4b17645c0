/*
 * Keeps a streak of won or lost levels in an event's state and in cachedStreak. SetData picks the
 * event through Follow, loading a level that counts puts the streak at stake, and the win, loss or
 * quit that follows writes the outcome through SetStreak. With 3 stored, loading leaves 3 cached
 * and 0 stored, and a win in a winning streak then sets both to 4.
 */
#include "Game/EventKit/Coordinators/StreakProgressCoordinators.h"

#include "Game/Levels/LevelStateManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

void StreakProgressCoordinator::Follow(const Ref<IHasStateData> &event) {
    const bool isSame = event == stateData;
    stateData = event;
    // Reading the state now would replace the cached streak with the 0 that stands there during
    // the level. For another event, or if the stake isn't in this state, the streak is read anew.
    if (isSame && isInPlay && (!stateData || AtStake::IsHere(*stateData, stateKey)))
        return;
    if (stateData && !LevelStateManager::IsInLevel())
        AtStake::GiveUp(*stateData, stateKey);
    cachedStreak = StoredStreak();
}

void StreakProgressCoordinator::StoreStreak(int32_t streak) {
    if (stateData)
        AtStake::Settle(*stateData, stateKey, streak);
}

void StreakProgressCoordinator::Listen(Norvex::BusHandlers &handlers) {
    handlers.Add<LevelLoadComplete>(this, &StreakProgressCoordinator::OnLevelLoadComplete);
    handlers.Add<LevelPreWinEvent>(this, &StreakProgressCoordinator::OnLevelWon);
    handlers.Add<LevelLoseEvent>(this, &StreakProgressCoordinator::OnLevelLost);
    handlers.Add<LevelQuitEvent>(this, &StreakProgressCoordinator::OnLevelLost);
}

void StreakProgressCoordinator::OnLevelLoadComplete() {
    if (!CanMakeProgressOnLevelWin())
        return;
    // Has to be read before the 0 is put into the state, or the streak would be lost.
    cachedStreak = StoredStreak();
    if (stateData)
        AtStake::Put(*stateData, stateKey, 0);
    isInPlay = true;
    // Added here and not in Listen, so that UnsubscribeFromScoreUpdates doesn't remove this handler.
    Norvex::Services::Event()->OnNextDispatch<LevelUnloadComplete>(this,
                                                                   &StreakProgressCoordinator::OnLevelUnloadComplete);
}

// --- Winning streaks ---

void WinStreakProgressCoordinator::SetData(const BaseProgressCoordinatorDataContext &context) {
    StreakProgressCoordinator::SetData(context);
    // With another kind of context, Follow isn't called and the coordinator keeps its event.
    if (const auto *streak = dynamic_cast<const WinStreakProgressCoordinatorDataContext *>(&context))
        Follow(streak->StateData);
}

// The check comes before the overridable HandleOnLevelWon, so subclasses don't have to repeat it.
void WinStreakProgressCoordinator::OnLevelWon() {
    if (CanMakeProgressOnLevelWin())
        HandleOnLevelWon();
}
void WinStreakProgressCoordinator::OnLevelLost() {
    if (CanMakeProgressOnLevelWin())
        HandleLevelLost();
}

void WinStreakProgressCoordinator::HandleOnLevelWon() {
    SetStreak(CachedStreak() + 1);
    AddAndReport(DefaultScoreDelta());
}
// Only the streak falls to 0. The total of wins stays and is reported unchanged.
void WinStreakProgressCoordinator::HandleLevelLost() {
    SetStreak(0);
    ReportTotal();
}

// --- Losing streaks ---

void LoseStreakProgressCoordinator::SetData(const BaseProgressCoordinatorDataContext &context) {
    StreakProgressCoordinator::SetData(context);
    if (const auto *streak = dynamic_cast<const LoseStreakProgressCoordinatorDataContext *>(&context))
        Follow(streak->StateData);
}

void LoseStreakProgressCoordinator::OnLevelWon() {
    if (!CanMakeProgressOnLevelWin())
        return;
    // Unlike a loss in a winning streak, a win here clears the total as well, so the count starts
    // again from 0.
    SetStreak(0);
    SetTotal(0);
    ReportTotal();
}
void LoseStreakProgressCoordinator::OnLevelLost() {
    if (!CanMakeProgressOnLevelWin())
        return;
    SetStreak(CachedStreak() + 1);
    AddAndReport(DefaultScoreDelta());
}

void WinStreakProgressCoordinator::Describe(TypeDescription<WinStreakProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(WinStreakProgressCoordinator, "Tarrowby.WinStreakProgressCoordinator")

void LoseStreakProgressCoordinator::Describe(TypeDescription<LoseStreakProgressCoordinator> type) {
    type.Base<BaseProgressCoordinatorComponent>();
}
DESCRIBED_TYPE(LoseStreakProgressCoordinator, "Tarrowby.LoseStreakProgressCoordinator")

}
