#pragma once

#include "Foundation/Time.h"

#include <atomic>
#include <thread>

namespace Hostside {

// A clock that moves only with the frames that are stepped, so that a run is the same on every machine. While a
// SteppedTime exists, it is the current clock, and nothing may depend on how long another thread takes.
class SteppedTime final : public Clock {
public:
    // Rounded up, so that 60 frames are no less than a second.
    static constexpr TimeSpan usualFrame = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 60 + 1);

    static bool IsOn();

    explicit SteppedTime(const DateTime &utcNow, const TimeZone &zone = TimeZone());

    // Plays one frame.
    void Step(TimeSpan length = usualFrame);
    // Lets time pass without a frame, as while the program sleeps.
    void Skip(TimeSpan span);
    // Sets the date as a player does in the settings: the monotonic time stays.
    void SetUtcNow(const DateTime &time) { utcTicks = time.Ticks(); }
    void SetZone(const TimeZone &newZone) { zone = newZone; }
    // Imitates a slow phone: whenever code measures how long its work takes, another millisecond has passed. So work
    // such as the loading of assets is spread over several frames.
    void SetWorkTakesTime(bool takes) { workTakesTime = takes; }

    DateTime UtcNow() const override { return DateTime(utcTicks, DateTimeKind::Utc); }
    TimeSpan Monotonic() const override;
    const TimeZone &Zone() const override { return zone; }

private:
    // Atomic, since other threads read them.
    mutable std::atomic<int64_t> utcTicks;
    mutable std::atomic<int64_t> monotonicTicks = 0;
    TimeZone zone;
    bool workTakesTime = false;
    const std::thread::id mainThread = std::this_thread::get_id();
    ClockScope scope{*this};
};

}

using namespace Hostside;
