#include "CommonSdk/Http/Decorators/QueuedHttpService.h"

namespace Kelvane::CommonSdk {

QueuedHttpService::QueuedHttpService(std::shared_ptr<IHttpService> service, int32_t concurrency)
    : service(std::move(service)) {
    if (concurrency < 1)
        throw OutOfRangeError("concurrency must be at least 1");
    futures.resize(size_t(concurrency));
}

HttpFuture<> QueuedHttpService::Request(const HttpRequestPtr<> &request) {
    HttpFuture<>::weak_type &slot = futures[position];
    position = (position + 1) % futures.size();
    const HttpFuture<> previous = slot.lock();
    const HttpFuture<> future = previous && !previous->IsDone()
                                    ? previous->Then([service = service, request] { return service->Request(request); })
                                    : service->Request(request);
    slot = future;
    return future;
}

}
