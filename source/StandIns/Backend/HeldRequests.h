#pragma once

#include "Foundation/Time.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>

namespace StandIns {

// Makes requests wait, as if the server were slow or silent. In stepped frames (see Hostside/Web/SteppedServer.h), a
// request has a number, its ticket, and waits by the program's clock. Without a ticket, it waits in real time.
class HeldRequests {
public:
    // Makes the request's thread wait for the delay; without one, until the client gives up.
    void Hold(std::optional<int64_t> ticket, std::optional<TimeSpan> delay);

    bool IsHolding(int64_t ticket) const;
    // Whether any held request will be let go after a delay.
    bool IsAnyDue() const;
    void LetGoIfDue(int64_t ticket);
    void LetGo(int64_t ticket);
    // While off, all requests are let go and none is held.
    void SetOn(bool on);

private:
    mutable std::mutex mutex;
    std::condition_variable changed;
    bool isOn = false;
    // When each ticket is due, in the monotonic time of the program's clock; nullopt without a delay.
    std::map<int64_t, std::optional<TimeSpan>> dueTimes;
};

}
