/*
 * Sends requests through Hostside's WebRequest. Request returns a refusal from RefuseOffline if
 * there is one; otherwise it merges in the global settings and starts a Flight, which is owned by
 * a process-wide list and not by the caller. The flight's constructor makes the web request, and
 * Send starts both the timer and the request. Then OnTimeout or OnCompleted takes the flight off
 * the list and settles the future, and the flight is destroyed when that handler returns.
 */
#include "CommonSdk/Http/Transports/HostsideWebRequestHttpService.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Web/WebRequest.h"

#include <list>

namespace Kelvane::CommonSdk {

// One request from its start to its response or its time-out, whichever comes first.
class HostsideWebRequestHttpService::Flight : public Target {
public:
    static HttpFuture<> Start(const HostsideWebRequestHttpService &service, HttpRequestPtr<> request);

    Flight(const HostsideWebRequestHttpService &service, HttpRequestPtr<> request);

private:
    using Flights = std::list<Flight>;

    static Logger &Log() {
        static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Http.HostsideWebRequestHttpService");
        return log;
    }
    template <typename... Arguments>
    void Debug(std::string_view format, const Arguments &...arguments) const {
        if (!request->LoggingDisabled())
            Log().Debug(format, arguments...);
    }

    void Send();
    void OnTimeout();
    void OnCompleted();
    // Ends this flight and moves it to the returned list, so that it lives until the caller is done.
    [[nodiscard]] Flights Land();
    void Fail(const std::exception_ptr &error) const;

    static ProcessWide<Flights> flights;

    // Must stay declared before `future`, which is created with it: members are initialized in the
    // order of their declaration.
    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<INetworkState> networkState;
    const HttpRequestPtr<> request;
    const SettableFuturePtr<HttpResponsePtr<>> future;
    std::shared_ptr<WebRequest> webRequest;
    FuturePtr<> timeoutTask;
    // The flight's own position in the list, with which Land finds it without a search.
    Flights::iterator place;
};

constinit ProcessWide<std::list<HostsideWebRequestHttpService::Flight>> HostsideWebRequestHttpService::Flight::flights;

HttpFuture<> HostsideWebRequestHttpService::Request(const HttpRequestPtr<> &request) {
    if (const HttpFuture<> refusal = RefuseOffline(*request))
        return refusal;
    return Flight::Start(*this, WithGlobals(request, *globals));
}

HttpFuture<> HostsideWebRequestHttpService::Flight::Start(const HostsideWebRequestHttpService &service,
                                                          HttpRequestPtr<> request) {
    Flights &all = flights.Get();
    const auto flight = all.emplace(all.end(), service, std::move(request));
    // Must be set before Send, since the handlers that Send registers need it in Land.
    flight->place = flight;
    flight->Send();
    return flight->future;
}

// Copies the pointers it needs from the service, so the flight never refers to the service again.
// `merged` is empty once `request` is initialized, so the code below uses `request`.
HostsideWebRequestHttpService::Flight::Flight(const HostsideWebRequestHttpService &service, HttpRequestPtr<> merged)
    : executor(service.executor), networkState(service.networkState), request(std::move(merged)),
      future(executor->CreateSettableFuture<HttpResponsePtr<>>()) {
    const HttpBodyPtr<> body = request->BodyToSend();
    if (body)
        Debug("Sending {0} of {1} bytes to {2}", NameOf(request->Method()), body->size(), request->Uri());
    else
        Debug("Sending {0} {1}", NameOf(request->Method()), request->Uri());
    TraceRequest(Log(), *request);
    webRequest = MakeWebRequest(*request, body);
}

void HostsideWebRequestHttpService::Flight::Send() {
    // The time-out can be read without a test because WithGlobals gave the request one.
    const int32_t timeout = *request->Timeout();
    // The pointer is weak, so that someone who keeps the future does not keep the web request
    // alive with it.
    future->SetData(std::weak_ptr(webRequest));
    // With a time-out of 5000, this task runs after 5 seconds, while the request's own limit below
    // is 65 seconds.
    timeoutTask = executor->Execute(timeout, Action(this, &Flight::OnTimeout));
    // This limit is longer than `timeout`, so that timeoutTask ends the request first.
    webRequest->SetSilenceLimit(TimeSpan::FromMilliseconds(timeout) + TimeSpan::FromMinutes(1));
    // Added before the request is sent, so that its completion cannot be missed.
    webRequest->OnCompleted.Add(Delegate(this, &Flight::OnCompleted));
    webRequest->Send();
}

void HostsideWebRequestHttpService::Flight::OnTimeout() {
    // The list needs a name even though it is not used again: as a temporary it would destroy this
    // flight, and with it webRequest and future, before the next line.
    const Flights landed = Land();
    webRequest->Abort();
    Debug("Request timed-out");
    Fail(std::make_exception_ptr(HttpServiceTimeoutException()));
}

void HostsideWebRequestHttpService::Flight::OnCompleted() {
    const Flights landed = Land();
    timeoutTask->Cancel();
    // A code of 0 is taken as no response at all. Any other code, even 404 or 500, goes on to
    // become a response and does not fail the future.
    if (webRequest->ResponseCode() == 0) {
        Debug("Request failed");
        // Usually timeoutTask notices a time-out. If the machine was asleep, the request itself may notice it first.
        return Fail(webRequest->Failure() == WebFailure::Timeout
                        ? std::make_exception_ptr(HttpServiceTimeoutException())
                        : std::make_exception_ptr(HttpServiceException(webRequest->Error())));
    }
    Debug("Got response {0} from request", webRequest->ResponseCode());
    const HttpResponsePtr<> response = MakeResponse(request, *webRequest, true);
    TraceResponse(Log(), *response);
    future->SetValue(response);
}

auto HostsideWebRequestHttpService::Flight::Land() -> Flights {
    EndLife();
    Flights landed;
    // Splicing relinks the list node without copying or moving the flight, so `this` stays valid
    // for the handler that called.
    landed.splice(landed.end(), flights.Get(), place);
    return landed;
}

void HostsideWebRequestHttpService::Flight::Fail(const std::exception_ptr &error) const {
    // Time-outs are reported to the network state as well as failed requests, and in both cases
    // before the future fails.
    Guarded([&] { networkState->NetworkFailed(); });
    future->SetException(error);
}

}
