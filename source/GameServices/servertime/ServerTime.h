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
    // Compares the device's clock with the backend's again. The tolerance is in milliseconds; below 1, the default.
    virtual bool IsClockValid(int64_t customTolerance) = 0;
    virtual bool Initialized() const = 0;

    Signal<ServerTime, const ServerTimeEventArgs &> OnServerTimeUpdate;
    // Raised when IsClockValid changes.
    Signal<ServerTime> OnServerTimeSecurityChange;

protected:
    void RaiseUpdate(int64_t time) { OnServerTimeUpdate.Raise({time}); }
    void RaiseSecurityChange() { OnServerTimeSecurityChange.Raise(); }
};

}
