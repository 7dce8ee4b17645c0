#pragma once

#include "CommonSdk/Http/HttpService.h"
#include "Foundation/Time.h"

namespace Kelvane::CommonSdk {

// Repeats a request, after a pause, if it gets a status of 500 or more or fails with an HttpServiceException. A request
// that timed out is repeated only once. The future gets the last attempt's response or exception. Without
// throwLastException, the exception is wrapped in a new one.
class RetryHttpService : public ObsoleteHttpService {
public:
    // maxRetries counts all attempts, including the first. Less than one is an OutOfRangeError.
    RetryHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor, int32_t maxRetries,
                     TimeSpan retryDelay, bool throwLastException = false);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    struct Attempt;

    const std::shared_ptr<IHttpService> service;
    const std::shared_ptr<IExecutor> executor;
    const int32_t maxRetries;
    const int64_t retryDelayMs;
    const bool throwLastException;
};

}
