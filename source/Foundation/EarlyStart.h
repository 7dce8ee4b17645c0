#pragma once

#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"

#include <utility>

namespace Foundation {

// Corrects the start time of a limited offer or event that the player starts himself. Until the servers' time is known,
// perhaps only in a later run, the start comes from the device's clock. If that is behind, the offer would seem to be
// over at once. So the last known time of the servers is saved, too: the start can't have been earlier.
//
//     SetStartTime(now);
//     SetStartedAfter(earlyStart.Begin());
class EarlyStart {
public:
    // The key under which an event stores the result of Begin.
    static constexpr std::string_view STARTED_AFTER = "startedAfter";

    // Returns the last known time of the servers in Unix seconds; 0 if this device has never heard it. Call this when
    // an event or offer starts for the player, and save the result with its start time.
    int64_t Begin() {
        isOfThisRun = !ServersTime::IsKnown();
        return LastHeardTime::Get().value_or(0) / 1000;
    }

    // Returns the corrected start time. `startedAfter` is what Begin returned. Call this from WhenTimeIsKnown, which
    // passes how far the servers' time is ahead.
    int64_t Settled(int64_t start, int64_t startedAfter, TimeSpan ahead) {
        return std::exchange(isOfThisRun, false) ? SettledStart(start, ahead)
                                                 : SettledStart(std::max(start, startedAfter), TimeSpan());
    }

private:
    bool isOfThisRun = false;
};

}
