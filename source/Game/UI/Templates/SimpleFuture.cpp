#include "Game/UI/Templates/SimpleFuture.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// Can't name the listener, as a callback has no name. The error's stack in the log shows which one has failed.
void ReportSimpleFutureListener() {
    Norvex::Services::GetLogger<SimpleFuture<bool>>().Error(
        "Exception notifying SimpleFuture listener. Target: unknown, Method: unknown Error Message:\n{0}.",
        Foundation::Describe(std::current_exception()));
}

}
