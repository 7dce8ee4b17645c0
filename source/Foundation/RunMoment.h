#pragma once

#include "Foundation/Time.h"

namespace Foundation {

// When something has happened in this run: now, unless it is copied. Its date follows once the servers' time is known,
// whatever the device's clock said then, and however it has been set since.
class RunMoment {
public:
    int64_t UnixSeconds() const {
        return (ServersTime::Now() - (Clock::Current().Monotonic() - runTime)).UnixSeconds();
    }

private:
    TimeSpan runTime = Clock::Current().Monotonic();
};

}
