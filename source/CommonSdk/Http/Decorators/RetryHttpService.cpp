#include "CommonSdk/Http/Decorators/RetryHttpService.h"

#include "CommonSdk/Executor/Executor.h"

namespace Kelvane::CommonSdk {

// A waiting attempt is stored in the executor. It has weak pointers, as it must not keep the executor alive.
struct RetryHttpService::Attempt {
    std::weak_ptr<IHttpService> service;
    std::weak_ptr<IExecutor> executor;
    int64_t retryDelayMs;
    bool throwLastException;
    HttpRequestPtr<> request;
    SettableFuturePtr<HttpResponsePtr<>> future;
    int32_t attemptsLeft;

    void TryRequest() const {
        const HttpFuture<> sent = Require(service.lock(), "service").Request(request);
        sent->Then([*this](const HttpResponsePtr<> &response) {
                if (response->StatusCode() < 500 || attemptsLeft == 0)
                    future->SetValue(response);
                else
                    ScheduleNext(attemptsLeft);
            })
            ->Catch([*this](const std::exception_ptr &error) { OnFailure(error); });
    }

    // Whether the server stayed silent until the time-out, which costs more time than any other failure.
    static bool IsSilence(const std::exception_ptr &error) {
        return IsFailureOf<HttpServiceTimeoutException>(error) && !IsFailureOf<HttpServiceOfflineException>(error);
    }

    void OnFailure(const std::exception_ptr &error) const {
        if (!IsFailureOf<HttpServiceException>(error))
            Fail("An error occured processing a request!", error);
        else if (attemptsLeft > 0)
            ScheduleNext(IsSilence(error) ? 1 : attemptsLeft);
        else if (throwLastException)
            future->SetException(error);
        else
            Fail("Maximum number of request attempts exceeded!", error);
    }

    void ScheduleNext(int32_t attempts) const {
        const std::shared_ptr<IExecutor> running = executor.lock();
        if (!running)
            return future->Cancel();
        Attempt next = *this;
        next.attemptsLeft = attempts - 1;
        const auto run = [next] {
            if (!next.future->IsDone())
                next.TryRequest();
        };
        (retryDelayMs > 0 ? running->Execute(retryDelayMs, run) : running->Execute(run))
            ->Catch([next](const std::exception_ptr &error) { next.OnFailure(error); });
    }

    void Fail(const char *message, const std::exception_ptr &cause) const {
        future->SetException(std::make_exception_ptr(HttpServiceException(message, cause)));
    }
};

RetryHttpService::RetryHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                                   int32_t maxRetries, TimeSpan retryDelay, bool throwLastException)
    : service(std::move(service)), executor(std::move(executor)), maxRetries(maxRetries),
      retryDelayMs(int64_t(retryDelay.TotalMilliseconds())), throwLastException(throwLastException) {
    if (maxRetries < 1)
        throw OutOfRangeError("maxRetries must be at least 1");
}

HttpFuture<> RetryHttpService::Request(const HttpRequestPtr<> &request) {
    const auto future = executor->CreateSettableFuture<HttpResponsePtr<>>();
    Attempt{service, executor, retryDelayMs, throwLastException, request, future, maxRetries - 1}.TryRequest();
    return future;
}

}
