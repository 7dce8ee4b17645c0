/*
 * Keeps the subscriber's handlers and a level's handlers in separate lists. The first list waits
 * for level loads, and each load fills the second. Unsubscribing empties only the first, so a
 * level in progress goes on being counted.
 */
#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"

#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace MatchGame;

void CountingProgressCoordinator::SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) {
    total = currentScoreProgress;
    scoreUpdateCallback = std::move(callback);
    handlers.Remove();
    Listen(handlers);
}

void CountingProgressCoordinator::UnsubscribeFromScoreUpdates() {
    total = 0;
    scoreUpdateCallback = nullptr;
    handlers.Remove();
}

void CountingProgressCoordinator::Report(int32_t value) const {
    // A copy, since the subscriber may unsubscribe within the call.
    const ScoreUpdateCallback callback = scoreUpdateCallback;
    callback(value);
}

void InLevelProgressCoordinator::Listen(Norvex::BusHandlers &handlers) {
    handlers.Add<LevelLoadComplete>(this, &InLevelProgressCoordinator::OnLevelLoadComplete);
}

void InLevelProgressCoordinator::OnLevelLoadComplete() {
    // Drops what an earlier load may have left, so that no event is handled twice.
    levelHandlers.Remove();
    SubscribeGameEvents(levelHandlers);
    // Shares the list with the subclass's handlers, so one Remove ends them all.
    levelHandlers.Add<LevelUnloadComplete>(this, &InLevelProgressCoordinator::OnLevelUnloadComplete);
}

void InLevelProgressCoordinator::OnLevelUnloadComplete() {
    levelHandlers.Remove();
    UnsubscribeGameEvents();
}

}
