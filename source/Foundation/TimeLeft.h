#pragma once

#include "Foundation/Time.h"

namespace Foundation {

// How long something still runs that ends then, in Unix time; negative after its end. Until the servers have told their
// time in this run nothing is over, and a second is the least.
inline int64_t MillisecondsLeft(int64_t end) {
    const int64_t left = end - ServersTime::Now().UnixMilliseconds();
    return ServersTime::IsKnown() ? left : std::max<int64_t>(1000, left);
}
inline int64_t SecondsLeft(int64_t end) {
    const int64_t left = end - ServersTime::Now().UnixSeconds();
    return ServersTime::IsKnown() ? left : std::max<int64_t>(1, left);
}

}
