#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

// Limits the number of requests in flight: they are dealt out to slots in turn, and each slot sends one at a time. If a
// request fails, those that wait in its slot fail, too, without being sent.
class QueuedHttpService : public ObsoleteHttpService {
public:
    // `concurrency` is how many requests may be in flight at once. Throws an OutOfRangeError if it is less than one.
    explicit QueuedHttpService(std::shared_ptr<IHttpService> service, int32_t concurrency = 1);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    const std::shared_ptr<IHttpService> service;
    // The last request in each slot. A slot sends one request at a time.
    std::vector<HttpFuture<>::weak_type> futures;
    size_t position = 0;
};

}
