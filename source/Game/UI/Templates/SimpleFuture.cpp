#include "Game/UI/Templates/SimpleFuture.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// A callback knows neither of its names; the stack in the log does.
void ReportSimpleFutureListener() {
    Norvex::Services::GetLogger<SimpleFuture<bool>>().Error(
        "Exception notifying SimpleFuture listener. Target: {0}, Method: {1} Error Message:\n{2}.", "unknown",
        "unknown", Foundation::Describe(std::current_exception()));
}

}
