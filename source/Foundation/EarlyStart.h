#pragma once

#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"

#include <utility>

namespace Foundation {

// For what a player begins himself, and what lasts for a time from then on. The device's clock dates it until the
// servers' time is known. That may be in a later run only, by whose clock it would be over, if the first one was
// behind.
//
//     SetStartTime(now);
//     SetStartedAfter(earlyStart.Begin());
class EarlyStart {
public:
    // In the data of an event.
    static constexpr std::string_view STARTED_AFTER = "startedAfter";

    // What is to be saved beside its date: a moment that had passed for certain, in Unix time, or 0.
    int64_t Begin() {
        isOfThisRun = !ServersTime::IsKnown();
        return LastHeardTime::Get().value_or(0) / 1000;
    }

    // For WhenTimeIsKnown: when it really began.
    int64_t Settled(int64_t start, int64_t startedAfter, TimeSpan ahead) {
        return std::exchange(isOfThisRun, false) ? SettledStart(start, ahead)
                                                 : SettledStart(std::max(start, startedAfter), TimeSpan());
    }

private:
    bool isOfThisRun = false;
};

}
