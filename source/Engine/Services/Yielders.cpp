/*
 * Tells the log context handler, if one is bound, where a routine waits or starts, and otherwise
 * changes nothing about the wait or the routine.
 */
#include "Engine/Services/Yielders.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/Services/Services.h"

namespace Norvex {

Wait Yielders::Yield(const Wait &wait, CallSite site) {
    if (ILogContextHandler *handler = Services::Container().ResolveOpt<ILogContextHandler>())
        handler->SetLastRoutineInfo(site.method, site.line);
    return wait;
}

const Routine &Yielders::StartRoutine(const Routine &routine, CallSite site) {
    // Called only to record the call site; the wait that it returns is not used.
    Yield(NextFrame(), site);
    return Services::Async()->StartRoutine(routine);
}

}
