#pragma once

#include "Engine/Services/BusHandlers.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

class ProgressEligibilityConfig;

// Counts won levels in a row for an event that stores the streak itself.
class ISimpleWinStreakTracker {
public:
    // While a level is played, the streak is reported as 0, with isFinal false.
    using WinStreakUpdateCallback = Delegate<void(int32_t winStreak, bool isFinal)>;

    virtual ~ISimpleWinStreakTracker() = default;
    virtual void SubscribeToWinStreakUpdates(int32_t currentWinStreak, WinStreakUpdateCallback callback) = 0;
    virtual void UnsubscribeFromWinStreakUpdates() = 0;

    // For tools: each Simulate function acts as if its event had happened in the level that was last chosen for play.
    virtual void SimulateLoadLevelComplete() = 0;
    virtual void SimulateLevelMoveConsume() = 0;
    // Counts one win, whatever winStreakDelta is.
    virtual void SimulateLevelWon(int32_t winStreakDelta) = 0;
    virtual void SimulateLevelLost() = 0;
    virtual void SimulateLevelQuit() = 0;
};

class SimpleWinStreakTrackerComponent final : public DataAsset, public ISimpleWinStreakTracker {
public:
    void SubscribeToWinStreakUpdates(int32_t currentWinStreak, WinStreakUpdateCallback callback) override;
    void UnsubscribeFromWinStreakUpdates() override;

    void SimulateLoadLevelComplete() override { OnLevelLoadComplete(); }
    void SimulateLevelMoveConsume() override {}
    void SimulateLevelWon(int32_t) override { OnLevelWon(); }
    void SimulateLevelLost() override { OnLevelLost(); }
    void SimulateLevelQuit() override { OnLevelLost(); }

    // Adds winStreakDelta to the streak and reports it, even if the level doesn't count for the event.
    void HandleOnLevelWon(int32_t winStreakDelta);
    // Reports a streak of 0, but keeps the count: the next win adds to the old streak. To reset it, subscribe again
    // with 0.
    void HandleLevelLost() { Report(0, true); }

    static void Describe(TypeDescription<SimpleWinStreakTrackerComponent> type);

private:
    bool CanMakeProgressOnLevelWin() const;
    void OnLevelLoadComplete();
    void OnLevelWon();
    void OnLevelLost();
    void Report(int32_t winStreak, bool isFinal) const;

    Ref<ProgressEligibilityConfig> _progressEligibilityConfig;
    bool latestDefaultProgressionOnly = true;

    int32_t cachedWinStreak = 0;
    WinStreakUpdateCallback winStreakUpdateCallback;
    Norvex::BusHandlers handlers;
};

}
