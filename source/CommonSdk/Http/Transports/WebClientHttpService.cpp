#include "CommonSdk/Http/Transports/WebClientHttpService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Web/WebRequest.h"

#include <list>

namespace Kelvane::CommonSdk {

namespace {

// The threads of the current requests. ResetProcessState tells them to stop, and waits for them.
class RequestThreads {
public:
    ~RequestThreads() {
        std::unique_lock lock(mutex);
        isEnding = true;
        const std::list<Running> ending = std::move(threads);
        lock.unlock();
    }

    void Start(std::function<void(std::stop_token)> work) {
        const std::lock_guard lock(mutex);
        if (isEnding)
            return;
        threads.remove_if([](const Running &running) { return running.isDone.load(); });
        Running &running = threads.emplace_back();
        running.thread = std::jthread([&running, work = std::move(work)](std::stop_token stop) mutable {
            std::exchange(work, nullptr)(stop);
            running.isDone = true;
        });
    }

private:
    struct Running {
        std::atomic<bool> isDone = false;
        std::jthread thread;
    };

    std::mutex mutex;
    std::list<Running> threads;
    bool isEnding = false;
};

constinit ProcessWide<RequestThreads> requestThreads;

std::exception_ptr AsHttpFailure(const std::exception_ptr &error) {
    return std::make_exception_ptr(HttpServiceException(MessageOf(error), error));
}

}

HttpFuture<> WebClientHttpService::Request(const HttpRequestPtr<> &request) {
    try {
        const HttpFuture<> refusal = RefuseOffline(*request);
        return refusal ? refusal : Send(WithGlobals(request, *globals));
    } catch (...) {
        return FailedFuture<HttpResponsePtr<>>(*executor, AsHttpFailure(std::current_exception()));
    }
}

HttpFuture<> WebClientHttpService::Send(const HttpRequestPtr<> &request) const {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Http.WebClientHttpService");
    if (!request->Uri().IsWeb())
        throw ArgumentError("The URI prefix is not recognized.");
    const std::shared_ptr<WebRequest> webRequest = MakeWebRequest(*request, request->BodyToSend());
    if (const std::optional<std::string> since = request->Headers().Find("If-Modified-Since")) {
        const DateTime date = DateTime::Parse(*since);
        webRequest->SetHeader("If-Modified-Since",
                              ToText(date.Kind() == DateTimeKind::Local ? date.ToUtc() : date, "R"));
    }
    if (!request->LoggingDisabled())
        log.Debug("Sending {0} {1}", NameOf(request->Method()), request->Uri());
    TraceRequest(log, *request);

    const auto future = executor->CreateSettableFuture<HttpResponsePtr<>>();
    future->SetData(std::weak_ptr(webRequest));
    requestThreads.Get().Start([request, webRequest, future, networkState = networkState](std::stop_token stop) {
        try {
            webRequest->SendAndWait(TimeSpan::FromMilliseconds(*request->Timeout()), stop);
            if (stop.stop_requested())
                return;
            if (webRequest->IsConnectionError()) {
                networkState->NetworkFailed();
                return future->SetException(std::make_exception_ptr(HttpServiceTimeoutException()));
            }
            const HttpResponsePtr<> response =
                MakeResponse(request, *webRequest, webRequest->ResponseCode() / 100 == 2);
            TraceResponse(log, *response);
            future->SetValue(response);
        } catch (...) {
            future->SetException(AsHttpFailure(std::current_exception()));
        }
    });
    return future;
}

}
