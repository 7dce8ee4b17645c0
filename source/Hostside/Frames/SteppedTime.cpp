/*
 * Moves the clock before it plays the frame, so that code in the frame already sees the new time.
 */
#include "Hostside/Frames/SteppedTime.h"

#include "Hostside/Frames/FrameLoop.h"

namespace Hostside {

bool SteppedTime::IsOn() { return dynamic_cast<const SteppedTime *>(&Current()) != nullptr; }

SteppedTime::SteppedTime(const DateTime &utcNow, const TimeZone &zone) : utcTicks(utcNow.Ticks()), zone(zone) {}

void SteppedTime::Step(TimeSpan length) {
    Skip(length);
    FrameLoop::Current().Step(length);
}

TimeSpan SteppedTime::Monotonic() const {
    // Only reads on the main thread cost time: ten of them add 10 ms to both counters.
    if (workTakesTime && std::this_thread::get_id() == mainThread) {
        utcTicks += TimeSpan::TicksPerMillisecond;
        monotonicTicks += TimeSpan::TicksPerMillisecond;
    }
    return TimeSpan::FromTicks(monotonicTicks);
}

void SteppedTime::Skip(TimeSpan span) {
    utcTicks += span.Ticks();
    monotonicTicks += span.Ticks();
}

}
