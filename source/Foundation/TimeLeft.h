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

// How long ago `then` was, for pauses such as between two invitations. Both times are Unix times in the same unit. A
// `then` in the future was dated by a clock that was ahead, and counts as infinitely long ago, so that it blocks
// nothing. Until the servers' time is known, it may be `now` that is wrong, so the plain difference is returned.
inline int64_t TimeSince(int64_t then, int64_t now) {
    return then > now && ServersTime::IsKnown() ? std::numeric_limits<int64_t>::max() : now - then;
}

// Calls `settle` as soon as the servers' time is known, or at once if it is already. Until it is known, whatever a
// player starts is dated by the device's clock. `settle` gets the correction to add to such a date: 0 if it is called
// at once.
inline void WhenTimeIsKnown(const Delegate<void(TimeSpan)> &settle) {
    if (ServersTime::IsKnown())
        settle(TimeSpan());
    else
        ServersTime::BecameKnown().Add(settle);
}
// Returns when a player began something, in Unix time. `ahead` is the correction from WhenTimeIsKnown, or 0 if `start`
// was saved in an earlier run. The result is never in the future, as that run's clock may have been wrong.
inline int64_t SettledStart(int64_t start, TimeSpan ahead) {
    return std::min(start + int64_t(ahead.TotalSeconds()), ServersTime::Now().UnixSeconds());
}

}
