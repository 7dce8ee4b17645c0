#pragma once

#include "Foundation/Time.h"

#include <atomic>
#include <thread>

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
    // As on a slow phone: what looks how long its work takes, such as the loading of assets, finds a millisecond more
    // each time, and goes on in the next frames.
    void SetWorkTakesTime(bool takes) { workTakesTime = takes; }

    DateTime UtcNow() const override { return DateTime(utcTicks, DateTimeKind::Utc); }
    TimeSpan Monotonic() const override;
    const TimeZone &Zone() const override { return zone; }

private:
    // Other threads read them.
    mutable std::atomic<int64_t> utcTicks;
    mutable std::atomic<int64_t> monotonicTicks = 0;
    TimeZone zone;
    bool workTakesTime = false;
    const std::thread::id mainThread = std::this_thread::get_id();
    ClockScope scope{*this};
};

}

using namespace Hostside;
