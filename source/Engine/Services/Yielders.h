#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// Wait conditions for routines. Each also notes the place in the code where a routine waited last, which log records
// and crash reports then show.
class Yielders {
    using CallSite = Kelvane::CommonSdk::CallSite;
    using Here = std::source_location;

public:
    static Wait YieldNull(CallSite site = Here::current()) { return Yield(NextFrame(), site); }
    static Wait WaitForEndOfFrame(CallSite site = Here::current()) {
        return Yield(Hostside::WaitForEndOfFrame(), site);
    }
    static Wait WaitForSeconds(float seconds, CallSite site = Here::current()) {
        return Yield(Hostside::WaitForSeconds(seconds), site);
    }
    static Wait WaitForSecondsRealtime(float seconds, CallSite site = Here::current()) {
        return Yield(Hostside::WaitForSecondsRealtime(seconds), site);
    }
    // Records the place in the code, and returns the wait unchanged. Only needed for waits that the functions above
    // don't cover.
    static Wait Yield(const Wait &wait, CallSite site = Here::current());
    static const Routine &StartRoutine(const Routine &routine, CallSite site = Here::current());
};

}
