#pragma once

#include "Foundation/Time.h"

#include <atomic>

namespace Hostside {

// Time that passes only with the frames that are stepped, so that a run is the same on every machine, however fast that
// is. While one exists it is the current clock, and nothing may depend on how long another thread takes.
class SteppedTime final : public Clock {
public:
    // Rounded up: then 60 of them are a second.
    static constexpr TimeSpan usualFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 60 + 1);

    static bool IsOn();

    explicit SteppedTime(const DateTime &utcNow, const TimeZone &zone = TimeZone());

    // Plays one frame.
    void Step(TimeSpan length = usualFrame);
    // Without a frame, as while the program sleeps.
    void Skip(TimeSpan span);
    // As a player does in the settings: the monotonic time stays.
    void SetUtcNow(const DateTime &time) { utcTicks = time.Ticks(); }
    void SetZone(const TimeZone &newZone) { zone = newZone; }

    DateTime UtcNow() const override { return DateTime(utcTicks, DateTimeKind::Utc); }
    TimeSpan Monotonic() const override { return TimeSpan::FromTicks(monotonicTicks); }
    const TimeZone &Zone() const override { return zone; }

private:
    // Other threads read them.
    std::atomic<int64_t> utcTicks;
    std::atomic<int64_t> monotonicTicks = 0;
    TimeZone zone;
    ClockScope scope{*this};
};

}

using namespace Hostside;
