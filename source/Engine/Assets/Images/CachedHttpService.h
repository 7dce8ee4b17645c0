#pragma once

#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"
#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {
class ITimeFunctions;
}

namespace Norvex::HttpCache {

namespace Sdk = Kelvane::CommonSdk;
using Sdk::HttpCachePersister;

// Caches every good answer by its address, even if the answer doesn't say for how long. Once an answer is stale, the
// server is asked whether it has changed.
class CachedHttpService final : public Sdk::ObsoleteHttpService {
public:
    using HttpCacheEntry = Sdk::HttpCacheEntry;

    CachedHttpService(std::shared_ptr<Sdk::IHttpCache> cache, std::shared_ptr<Sdk::IHttpService> rawService,
                      std::shared_ptr<Sdk::IExecutor> executor,
                      std::shared_ptr<const Sdk::ITimeFunctions> timeFunctions);

    // How long answers without a "max-age" stay fresh, in hours.
    double DefaultExpiration = 12;

    using ObsoleteHttpService::Get;
    // The answer's header "X-KV-Cache" is "hit" if the answer comes from the cache, and otherwise "miss".
    Sdk::HttpFuture<> Get(const Uri &url);
    // Fetches the request's address; ignores its method, headers and body.
    Sdk::HttpFuture<> Request(const Sdk::HttpRequestPtr<> &request) override { return Get(request->Uri()); }

    void Invalidate(const Uri &url) { cache->Invalidate(url); }
    void InvalidateAll() { cache->InvalidateAll(); }

private:
    const std::shared_ptr<Sdk::IHttpCache> cache;
    const std::shared_ptr<Sdk::IHttpService> rawService;
    const std::shared_ptr<Sdk::IExecutor> executor;
    const std::shared_ptr<const Sdk::ITimeFunctions> timeFunctions;
};

}
