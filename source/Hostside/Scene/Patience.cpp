#include "Hostside/Scene/Patience.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameLoop.h"

namespace Hostside {

namespace {

struct TimeInFocus {
    float lostAt = 0;
    float lost = 0;
    bool hasFocus = true;
};
constinit ProcessWide<TimeInFocus> timeInFocus;

struct Waiters final : RoutineOwner {
    // Creates the frame loop first, so that it outlives the waiting routines.
    Waiters() { FrameLoop::Current(); }

    Routine last;
};
constinit ProcessWide<Waiters> waiters;

Routine WaitAndCall(Patience patience, Action action) {
    co_await patience;
    action();
}

}

float Patience::SecondsInFocus() {
    const TimeInFocus &time = timeInFocus.Get();
    return (time.hasFocus ? FrameTime::UnscaledSinceStart() : time.lostAt) - time.lost;
}

bool Patience::HasGameFocus() { return timeInFocus.Get().hasFocus; }

void Patience::OnFocus(bool hasFocus) {
    TimeInFocus &time = timeInFocus.Get();
    const float now = FrameTime::UnscaledSinceStart();
    if (hasFocus)
        time.lost += now - time.lostAt;
    else
        time.lostAt = now;
    time.hasFocus = hasFocus;
}

const Routine &Patience::CallAfter(float seconds, Action action) {
    Waiters &all = waiters.Get();
    all.last = WaitAndCall(Patience(seconds), std::move(action));
    return all.StartRoutine(all.last);
}

}
