#pragma once

#include "Foundation/Time.h"

#include <optional>

namespace Foundation {

// The servers' time or, until they have told it in this run, the last moment of an earlier one that the device has
// saved anything in. Whatever goes by it stands still without a connection: no wrong clock ends it or begins it anew.
// What deletes, opens or ends something for good asks this, and decides anew at `ServersTime::BecameKnown`.
struct LastHeardTime {
    // In Unix milliseconds; none on a device that has never heard the servers' time.
    static std::optional<int64_t> Get();
    // On such a device, its own clock.
    static int64_t Now();
    // The day of that, numbered from 1970 in UTC.
    static int32_t Day() { return int32_t(Now() / 86'400'000); }
    // How long something still runs that ends then; negative after its end. By its own clock nothing is over, and a
    // second is the least.
    static int64_t MillisecondsLeft(int64_t end);

    // At the start.
    static void Restore(std::optional<int64_t> saved);
};

}
