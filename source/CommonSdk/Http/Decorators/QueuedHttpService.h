#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

// Limits the number of requests in flight. There are as many slots as requests may be in flight. Requests are dealt out
// to the slots in turn, and each waits for the one before it in its slot. If a request fails, those that wait after it
// fail, too, without being sent.
class QueuedHttpService : public ObsoleteHttpService {
public:
    // `concurrency` is the number of slots. If it is less than one, an OutOfRangeError is thrown.
    explicit QueuedHttpService(std::shared_ptr<IHttpService> service, int32_t concurrency = 1);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    const std::shared_ptr<IHttpService> service;
    // The last request in each slot. A slot sends one request at a time.
    std::vector<HttpFuture<>::weak_type> futures;
    size_t position = 0;
};

}
