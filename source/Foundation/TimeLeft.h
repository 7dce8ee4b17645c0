#pragma once

#include "Foundation/Time.h"

#include <limits>

namespace Foundation {

// What something without an end has left: no countdown shows it.
inline constexpr int64_t millisecondsWithoutEnd = 2'147'483'647'000;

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

// How long ago that was, with both in the same unit of Unix time: for pauses, such as between two invitations. What is
// dated later than now was dated by a clock that was ahead. That must hold nothing back, so it was for ever ago; but
// until the servers have told their time in this run, the present clock may be the wrong one.
inline int64_t TimeSince(int64_t then, int64_t now) {
    return then > now && ServersTime::IsKnown() ? std::numeric_limits<int64_t>::max() : now - then;
}

// For what a player begins himself, which the device's clock dates until the servers' time is known. Then, or now if it
// is, this is called with how far that lies ahead.
inline void WhenTimeIsKnown(const Delegate<void(TimeSpan)> &settle) {
    if (ServersTime::IsKnown())
        settle(TimeSpan());
    else
        ServersTime::BecameKnown().Add(settle);
}
// When it began, in Unix time. `ahead` is only for what this run has dated. What an earlier one has begun by a clock
// that was ahead begins now.
inline int64_t SettledStart(int64_t start, TimeSpan ahead) {
    return std::min(start + int64_t(ahead.TotalSeconds()), ServersTime::Now().UnixSeconds());
}

}
