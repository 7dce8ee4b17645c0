/*
 * Turns the level events of the match game into streak reports for one subscriber. Subscribing
 * stores the owner's streak and callback and adds the handlers; unsubscribing drops all three.
 * Each handler first asks CanMakeProgressOnLevelWin, so levels that don't count for the event
 * neither change nor report the streak.
 */
#include "Game/EventKit/Components/SimpleWinStreakTrackerComponent.h"

#include "Game/EventKit/Coordinators/ProgressEligibilityConfig.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void SimpleWinStreakTrackerComponent::SubscribeToWinStreakUpdates(int32_t currentWinStreak,
                                                                  WinStreakUpdateCallback callback) {
    using namespace MatchGame;
    cachedWinStreak = currentWinStreak;
    winStreakUpdateCallback = std::move(callback);
    // Without this, a second subscription would add the handlers again, and one win would count
    // twice.
    handlers.Remove();
    handlers.Add<LevelLoadComplete>(this, &SimpleWinStreakTrackerComponent::OnLevelLoadComplete);
    handlers.Add<LevelPreWinEvent>(this, &SimpleWinStreakTrackerComponent::OnLevelWon);
    handlers.Add<LevelLoseEvent>(this, &SimpleWinStreakTrackerComponent::OnLevelLost);
    // Quitting a level is handled just like losing it.
    handlers.Add<LevelQuitEvent>(this, &SimpleWinStreakTrackerComponent::OnLevelLost);
}

void SimpleWinStreakTrackerComponent::UnsubscribeFromWinStreakUpdates() {
    cachedWinStreak = 0;
    winStreakUpdateCallback = nullptr;
    handlers.Remove();
}

bool SimpleWinStreakTrackerComponent::CanMakeProgressOnLevelWin() const {
    return CountsForProgress(_progressEligibilityConfig.Get(), latestDefaultProgressionOnly);
}

void SimpleWinStreakTrackerComponent::OnLevelLoadComplete() {
    // Reports 0 without touching cachedWinStreak, so a win can still build on it. With a streak of
    // 3, loading reports 0 (not final) and winning then reports 4 (final).
    if (CanMakeProgressOnLevelWin())
        Report(0, false);
}
void SimpleWinStreakTrackerComponent::OnLevelWon() {
    if (CanMakeProgressOnLevelWin())
        HandleOnLevelWon(1);
}
void SimpleWinStreakTrackerComponent::OnLevelLost() {
    if (CanMakeProgressOnLevelWin())
        HandleLevelLost();
}

void SimpleWinStreakTrackerComponent::HandleOnLevelWon(int32_t winStreakDelta) {
    // The count must grow before the report, as the owner is given the new streak.
    cachedWinStreak += winStreakDelta;
    Report(cachedWinStreak, true);
}

void SimpleWinStreakTrackerComponent::Report(int32_t winStreak, bool isFinal) const {
    // A copy, since the owner may subscribe anew within the call.
    const WinStreakUpdateCallback callback = winStreakUpdateCallback;
    callback(winStreak, isFinal);
}

void SimpleWinStreakTrackerComponent::Describe(TypeDescription<SimpleWinStreakTrackerComponent> type) {
    type.Base<DataAsset>()
        .Interface<ISimpleWinStreakTracker>()
        .Fields<&SimpleWinStreakTrackerComponent::_progressEligibilityConfig,
                &SimpleWinStreakTrackerComponent::latestDefaultProgressionOnly>();
}
DESCRIBED_TYPE(SimpleWinStreakTrackerComponent, "Tarrowby.SimpleWinStreakTrackerComponent")

}
