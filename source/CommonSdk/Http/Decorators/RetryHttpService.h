#pragma once

#include "CommonSdk/Http/HttpService.h"
#include "Foundation/Time.h"

namespace Kelvane::CommonSdk {

// Sends a request again, after a pause, if it gets a status of 500 or more or fails with an HttpServiceException. A
// request that timed out is tried only once more. When the attempts are used up, the future gets the last response or
// fails. With throwLastException it fails with the last exception itself, otherwise with a new one that wraps it.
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
