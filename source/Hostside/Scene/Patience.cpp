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
    // Which outlives them so.
    Waiters() { FrameLoop::Current(); }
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

void Patience::OnFocus(bool hasFocus) {
    TimeInFocus &time = timeInFocus.Get();
    const float now = FrameTime::UnscaledSinceStart();
    if (hasFocus)
        time.lost += now - time.lostAt;
    else
        time.lostAt = now;
    time.hasFocus = hasFocus;
}

void Patience::CallAfter(float seconds, Action action) {
    waiters.Get().StartRoutine(WaitAndCall(Patience(seconds), std::move(action)));
}

}
