#pragma once

#include "Foundation/Time.h"

#include <limits>

namespace Foundation {

// The time left of something that never ends. No countdown is shown for it.
inline constexpr int64_t millisecondsWithoutEnd = 2'147'483'647'000;

// The time left until `end`, which is in Unix time; negative after it. Until the servers have told their time in this
// run, it is at least a second, so that nothing ends.
inline int64_t MillisecondsLeft(int64_t end) {
    const int64_t left = end - ServersTime::Now().UnixMilliseconds();
    return ServersTime::IsKnown() ? left : std::max<int64_t>(1000, left);
}
inline int64_t SecondsLeft(int64_t end) {
    const int64_t left = end - ServersTime::Now().UnixSeconds();
    return ServersTime::IsKnown() ? left : std::max<int64_t>(1, left);
}

// How long ago `then` was, for pauses such as between two invitations. Both are Unix times in the same unit. If a wrong
// clock has put `then` in the future, returns the greatest number, which ends the pause. Until the servers' time is
// known, `now` may be wrong instead, so the plain difference is returned.
inline int64_t TimeSince(int64_t then, int64_t now) {
    return then > now && ServersTime::IsKnown() ? std::numeric_limits<int64_t>::max() : now - then;
}

// Calls `settle` as soon as the servers' time is known, with the correction to add to dates taken from the device's
// clock before that. If the time is known already, calls it at once with 0.
inline void WhenTimeIsKnown(const Delegate<void(TimeSpan)> &settle) {
    if (ServersTime::IsKnown())
        settle(TimeSpan());
    else
        ServersTime::BecameKnown().Add(settle);
}
// Corrects `start`, the Unix time at which a player began something, if the device's clock was wrong. `ahead` is how
// far the servers were ahead of that clock (see WhenTimeIsKnown), or 0 if that isn't known, as for a start in an
// earlier run. A start in the future becomes the present time.
inline int64_t SettledStart(int64_t start, TimeSpan ahead) {
    return std::min(start + int64_t(ahead.TotalSeconds()), ServersTime::Now().UnixSeconds());
}

}
