#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Counts simulated time down, so that the timer of a replayed game expires in the same tick. The owner calls Tick().
class TimerFix64 {
public:
    // Raised with the whole seconds that are left.
    OrderedEvent<int32_t> timerUpdate;
    OrderedEvent<> timerExpired;

    // Whether the timer starts again in the tick after its end. If it ended late, the next run is shorter by as much.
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
    // Raised with the whole seconds that are left, and with their share of the whole time, from 0 to 1.
    OrderedEvent<int32_t> timerUpdate;
    OrderedEvent<Fix64> timerNormalizedUpdate;
    OrderedEvent<> timerExpired, warning;

    void Initialize() { Reset(); }
    void Reset();
    void Tick(const PuzzleGame::Tick &tick) override;
    bool IsExpired() const { return isExpired; }
    // How far the player is ahead, from -1 to 1. The further ahead, the faster his time runs out: at 1, he loses
    // maxTickSwingMs more in each tick.
    virtual Fix64 TimeGoalDifference() const { return TimeShare(); }

    static void Describe(TypeDescription<TimeRemainTimer> type);

protected:
    Fix64 TimeShare() const { return timeS / targetTimeS; }

private:
    // In milliseconds. With a target of 0 the timer is off.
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

// A timer that runs faster while the player is ahead, and slower while he is behind. At half the time, he is ahead if
// he has reached more than half of the goals.
class DynamicGoalTimer final : public TimeRemainTimer {
public:
    // The first call gives the number of all goals.
    void GoalsUpdated(int32_t remaining);
    // Returns 0 until the number of goals is known.
    Fix64 TimeGoalDifference() const override;

    static void Describe(TypeDescription<DynamicGoalTimer> type);

private:
    Fix64 initialGoals, goalsRemaining;
};

}
