#pragma once

#include "Foundation/Signal.h"

namespace gs::servertime {

struct ServerTimeEventArgs {
    // Milliseconds since the Unix epoch.
    int64_t Time;
};

// The backend's clock, and whether the device's agrees with it.
class ServerTime {
public:
    virtual ~ServerTime() = default;

    // False until the backend has told its time in this run.
    virtual bool IsClockValid() const = 0;
    // Judges anew, by the time as it was received. Milliseconds; below 1 the usual tolerance holds.
    virtual bool IsClockValid(int64_t customTolerance) = 0;
    virtual bool Initialized() const = 0;

    Signal<ServerTime, const ServerTimeEventArgs &> OnServerTimeUpdate;
    // The judgement has changed.
    Signal<ServerTime> OnServerTimeSecurityChange;

protected:
    void RaiseUpdate(int64_t time) { OnServerTimeUpdate.Raise({time}); }
    void RaiseSecurityChange() { OnServerTimeSecurityChange.Raise(); }
};

}
