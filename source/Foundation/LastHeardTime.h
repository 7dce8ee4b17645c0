#pragma once

#include "Foundation/Time.h"

#include <optional>

namespace Foundation {

// The servers' time. Until it is known in this run, it is the moment of the last save in an earlier run: so time stands
// still without a connection, and a wrong device clock can neither end nor restart anything. Code that deletes, opens
// or ends something for good uses this time, and decides again at `ServersTime::BecameKnown`.
struct LastHeardTime {
    // In Unix milliseconds; nullopt on a device that has never heard the servers' time.
    static std::optional<int64_t> Get();
    // Like Get, but a device that has never heard the servers' time uses its own clock.
    static int64_t Now();
    // The day of Now, numbered from 1970 in UTC.
    static int32_t Day() { return int32_t(Now() / 86'400'000); }
    // The time left until `end`; negative after it. On a device that has never heard the servers' time it is at least a
    // second, so that nothing ends.
    static int64_t MillisecondsLeft(int64_t end);

    // Called when the game starts, with the last moment that was saved.
    static void Restore(std::optional<int64_t> saved);
};

}
