#pragma once

#include "Foundation/Time.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>

namespace StandIns {

// Where the threads of slow and silent requests wait. One with a ticket waits for the stepped frames (see
// Hostside/Web/SteppedServer.h), one without in real time.
class HeldRequests {
public:
    // Without a delay it waits until nobody does for it any more.
    void Hold(std::optional<int64_t> ticket, std::optional<TimeSpan> delay);

    bool IsHolding(int64_t ticket) const;
    // Whether the time of one will come.
    bool IsAnyDue() const;
    void LetGoIfDue(int64_t ticket);
    void LetGo(int64_t ticket);
    // While it is off, all are let go and none is held.
    void SetOn(bool on);

private:
    mutable std::mutex mutex;
    std::condition_variable changed;
    bool isOn = false;
    // By the monotonic time of the program's clock.
    std::map<int64_t, std::optional<TimeSpan>> dueTimes;
};

}
