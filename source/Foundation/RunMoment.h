#pragma once

#include "Foundation/Time.h"

namespace Foundation {

// Remembers the moment at which it was made; a copy remembers the same moment. The date becomes right once the servers'
// time is known, even if the device's clock was wrong or has been changed since.
class RunMoment {
public:
    int64_t UnixSeconds() const {
        return (ServersTime::Now() - (Clock::Current().Monotonic() - runTime)).UnixSeconds();
    }

private:
    TimeSpan runTime = Clock::Current().Monotonic();
};

}
