#pragma once

#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"
#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {
class ITimeFunctions;
}

namespace Norvex::HttpCache {

namespace Sdk = Kelvane::CommonSdk;
using Sdk::HttpCachePersister;

// Fetches by address alone, and keeps every good answer: unlike the common library's cache, also one that does not say
// for how long. Once it is stale, the server is asked whether it has changed.
class CachedHttpService final : public Sdk::ObsoleteHttpService {
public:
    using HttpCacheEntry = Sdk::HttpCacheEntry;

    CachedHttpService(std::shared_ptr<Sdk::IHttpCache> cache, std::shared_ptr<Sdk::IHttpService> rawService,
                      std::shared_ptr<Sdk::IExecutor> executor,
                      std::shared_ptr<const Sdk::ITimeFunctions> timeFunctions);

    // In hours, for answers without a "max-age".
    double DefaultExpiration = 12;

    using ObsoleteHttpService::Get;
    // The answer says under "X-KV-Cache" whether it is a "hit" or a "miss".
    Sdk::HttpFuture<> Get(const Uri &url);
    // Whatever its method, headers and body.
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
