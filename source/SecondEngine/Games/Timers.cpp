/*
 * Counts simulated time down in two kinds of timers, which report whole seconds and their end.
 * TimerFix64 needs Start and takes off just the length of each tick, while TimeRemainTimer needs
 * Reset and also takes off a share that depends on TimeGoalDifference. DynamicGoalTimer replaces
 * that difference, using the goals that GoalsUpdated reports.
 */
#include "SecondEngine/Games/Timers.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void TimerFix64::Describe(TypeDescription<TimerFix64> type) {
    type.Fields<&TimerFix64::autoRestart, &TimerFix64::timerUpdate, &TimerFix64::timerExpired>();
}
void TimeRemainTimer::Describe(TypeDescription<TimeRemainTimer> type) {
    type.Base<SimulatedComponent>()
        .Fields<&TimeRemainTimer::targetTimeMs, &TimeRemainTimer::warningTimeMs, &TimeRemainTimer::maxTickSwingMs,
                &TimeRemainTimer::autoRestart, &TimeRemainTimer::timerUpdate, &TimeRemainTimer::timerNormalizedUpdate,
                &TimeRemainTimer::timerExpired, &TimeRemainTimer::warning>()
        .Mark(Handlers<&TimeRemainTimer::Initialize, &TimeRemainTimer::Reset>());
}
DESCRIBED_TYPE(TimeRemainTimer, "PuzzleGame.TimeRemainTimer")
void DynamicGoalTimer::Describe(TypeDescription<DynamicGoalTimer> type) {
    type.Base<TimeRemainTimer>().Mark(Handlers<&DynamicGoalTimer::GoalsUpdated>());
}
DESCRIBED_TYPE(DynamicGoalTimer, "PuzzleGame.DynamicGoalTimer")

void TimerFix64::Start(int32_t milliseconds) {
    timeMs = milliseconds;
    IsExpired = false;
    timeS = MsToSec(timeMs);
}

void TimerFix64::Tick(const PuzzleGame::Tick &tick) {
    if (IsExpired) {
        if (!autoRestart)
            return;
        IsExpired = false;
        // Adds to the rest instead of replacing it, which keeps the rhythm exact. A run of 1 s
        // that ended at -0.02 s goes on from 0.98 s.
        timeS += MsToSec(timeMs);
    }
    timeS -= tick.duration;
    if (timeS <= Fix64()) {
        IsExpired = true;
        timerExpired.Invoke();
        return;
    }
    if (timeS.ToInt() != lastSec) {
        lastSec = timeS.ToInt();
        timerUpdate.Invoke(lastSec);
    }
}

void TimeRemainTimer::Reset() {
    isExpired = false;
    isWarned = false;
    // Changed millisecond settings take effect only here, since Tick uses the converted values.
    targetTimeS = MsToSec(targetTimeMs);
    warningTimeS = MsToSec(warningTimeMs);
    maxTickSwingS = MsToSec(maxTickSwingMs);
    timeS = targetTimeS;
}

void TimeRemainTimer::Tick(const PuzzleGame::Tick &tick) {
    // Also protects TimeShare from dividing by zero, and keeps the timer still until the first
    // Reset.
    if (targetTimeS == Fix64())
        return;
    if (isExpired) {
        if (!autoRestart)
            return;
        isExpired = false;
        isWarned = false;
        timeS += targetTimeS;
    }
    const Fix64 difference = TimeGoalDifference();
    // With a tick of 0.02 s and a swing of 0.01 s, a difference of 0.5 costs 0.025 s, and one of
    // -0.5 costs 0.015 s.
    const Fix64 spent = tick.duration + difference * maxTickSwingS;
    timeS -= spent;
    // Comes before the check for the end, so a long tick can raise both events, the warning first.
    // isWarned limits it to once in each run.
    if (!isWarned && timeS < warningTimeS) {
        isWarned = true;
        warning.Invoke();
    }
    if (timeS <= Fix64()) {
        isExpired = true;
        timerExpired.Invoke();
        return;
    }
    if (timeS.ToInt() != lastSec) {
        lastSec = timeS.ToInt();
        timerUpdate.Invoke(lastSec);
        timerNormalizedUpdate.Invoke(Fix64(lastSec) / targetTimeS);
    }
    // Logs only when the difference turns positive or stops being so, not in each tick.
    if ((difference > Fix64()) != (lastDifference > Fix64()))
        Console::Log(Format("Tick duration is now {0}s.  Time remaining {1}s", ToText(spent), ToText(timeS)));
    lastDifference = difference;
}

void DynamicGoalTimer::GoalsUpdated(int32_t remaining) {
    goalsRemaining = remaining;
    // While the reported number is 0, the total stays unknown and the next call may still set it.
    if (initialGoals == Fix64())
        initialGoals = goalsRemaining;
}

Fix64 DynamicGoalTimer::TimeGoalDifference() const {
    // With half the time and 4 of 10 goals left, this gives 0.5 - 0.4 = 0.1, so time runs faster.
    // With 7 left it gives -0.2, and time runs slower.
    return initialGoals > Fix64() ? TimeShare() - goalsRemaining / initialGoals : Fix64();
}

}
