#include "Hostside/Frames/SteppedTime.h"

#include "Hostside/Frames/FrameLoop.h"

namespace Hostside {

bool SteppedTime::IsOn() { return dynamic_cast<const SteppedTime *>(&Current()) != nullptr; }

SteppedTime::SteppedTime(const DateTime &utcNow, const TimeZone &zone) : utcTicks(utcNow.Ticks()), zone(zone) {}

void SteppedTime::Step(TimeSpan length) {
    Skip(length);
    FrameLoop::Current().Step(length);
}

void SteppedTime::Skip(TimeSpan span) {
    utcTicks += span.Ticks();
    monotonicTicks += span.Ticks();
}

}
