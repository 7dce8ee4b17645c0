/*
 * Runs a service operation and routes its outcome. ExecuteAction stores what Run returns in
 * request, which also marks the action as running. A success raises ActionCompleteCB; a failure is
 * logged, written to the status and raised through ActionFailCB. Both paths end in
 * HandleActionComplete, which clears request.
 */
#include "Game/UI/Utilities/ServiceAction.h"

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Http/HttpServiceException.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

// A request that is done but hasn't been cleared yet doesn't count as running.
bool ServiceAction::IsRunning() const { return request && !request->IsDone(); }

void ServiceAction::ExecuteAction() {
    if (IsRunning())
        return;
    try {
        request = Run();
    } catch (...) {
        // Run may throw before there is a new request. This takes the same path as a request that
        // fails later, and the return skips attaching the handlers below.
        return HandleActionException(std::current_exception());
    }
    // Keeps the request alive during the call, in which HandleActionComplete may already drop it.
    if (const Request running = request)
        running->Then(Action(this, &ServiceAction::HandleActionSuccess))
            ->Catch(Delegate(this, &ServiceAction::HandleActionException));
}

void ServiceAction::HandleActionSuccess() {
    ExecuteSuccessCompleteActions();
    HandleActionComplete();
}

void ServiceAction::HandleActionException(const std::exception_ptr &exception) {
    LogException(exception);
    ExecuteFailCompleteActions(exception);
    HandleActionComplete();
}

void ServiceAction::LogException(const std::exception_ptr &exception) {
    using namespace Kelvane::CommonSdk;
    // A null exception has no message to read, so the status then ends after "Failure: ".
    const std::string message = exception ? MessageOf(exception) : "";
    if (!exception)
        Console::Error("A service action has failed without an exception");
    else if (IsFailureOf<HttpServiceTimeoutException>(exception) ||
             IsFailureOf<HttpServiceUnauthorizedException>(exception))
        Console::Warning(message);
    else
        Console::Exception(exception);
    SetStatus("Failure: " + message);
}

void ServiceBase::Describe(TypeDescription<ServiceBase> type) { type.Base<Component>(); }
void ServiceAction::Describe(TypeDescription<ServiceAction> type) {
    type.Base<ServiceBase>().Methods<&ServiceAction::ExecuteAction>();
}
DESCRIBED_TYPE(ServiceBase, "Tarrowby.ServiceBase")
DESCRIBED_TYPE(ServiceAction, "Tarrowby.ServiceAction")

}
