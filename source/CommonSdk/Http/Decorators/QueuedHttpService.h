#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

// Keeps at most so many requests in flight. They are dealt out to that many slots in turn, and each waits for the one
// before it in its slot. When that one fails, those that wait behind it fail with it, unsent.
class QueuedHttpService : public ObsoleteHttpService {
public:
    // Less than one is an OutOfRangeError.
    explicit QueuedHttpService(std::shared_ptr<IHttpService> service, int32_t concurrency = 1);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    const std::shared_ptr<IHttpService> service;
    // The last request of each slot.
    std::vector<HttpFuture<>::weak_type> futures;
    size_t position = 0;
};

}
