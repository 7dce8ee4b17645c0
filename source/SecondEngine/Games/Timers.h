#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Counts simulated time down, so a game that is played again expires in the same tick. Whoever has one ticks it.
class TimerFix64 {
public:
    // The whole seconds that are left.
    OrderedEvent<int32_t> timerUpdate;
    OrderedEvent<> timerExpired;

    // Begins anew in the tick after its end, less what it ran over.
    bool autoRestart = false;
    bool IsExpired = false;

    void Start(int32_t milliseconds);
    void Tick(const PuzzleGame::Tick &tick);

    static void Describe(TypeDescription<TimerFix64> type);

private:
    int32_t timeMs = 0;
    Fix64 timeS;
    int32_t lastSec = 0;
};

// The time of a level. It can run slower or faster while it goes on.
class TimeRemainTimer : public SimulatedComponent, public ITicker {
public:
    // The whole seconds that are left, and the same as a part of all.
    OrderedEvent<int32_t> timerUpdate;
    OrderedEvent<Fix64> timerNormalizedUpdate;
    OrderedEvent<> timerExpired, warning;

    void Initialize() { Reset(); }
    void Reset();
    void Tick(const PuzzleGame::Tick &tick) override;
    bool IsExpired() const { return isExpired; }
    // How far the player is ahead. For each whole, a tick takes the swing more.
    virtual Fix64 TimeGoalDifference() const { return TimeShare(); }

    static void Describe(TypeDescription<TimeRemainTimer> type);

protected:
    Fix64 TimeShare() const { return timeS / targetTimeS; }

private:
    // In milliseconds. Without any time it is off.
    int32_t targetTimeMs = 60'000;
    int32_t warningTimeMs = 1000;
    int32_t maxTickSwingMs = 0;
    bool autoRestart = false;

    Fix64 timeS, targetTimeS, warningTimeS, maxTickSwingS;
    Fix64 lastDifference;
    int32_t lastSec = 0;
    bool isExpired = false;
    bool isWarned = false;
};

// One that keeps pace with the player: it runs faster while he has more of the time left than of the goals.
class DynamicGoalTimer final : public TimeRemainTimer {
public:
    // The first number is that of all goals.
    void GoalsUpdated(int32_t remaining);
    // None until it knows of any goals.
    Fix64 TimeGoalDifference() const override;

    static void Describe(TypeDescription<DynamicGoalTimer> type);

private:
    Fix64 initialGoals, goalsRemaining;
};

}
