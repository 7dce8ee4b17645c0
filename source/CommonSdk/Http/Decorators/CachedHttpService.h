#pragma once

#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"
#include "CommonSdk/Http/HttpService.h"

#include <limits>

namespace Kelvane::CommonSdk {

class ITimeFunctions;

// Keeps the answers to GET requests by their address. One is served again while its "max-age" lasts; after that the
// server is asked whether it has changed, and without the server it is not served. Other methods pass through.
class CachedHttpService : public ObsoleteHttpService {
public:
    using HttpCacheEntry = CommonSdk::HttpCacheEntry;

    // Every answer to a GET says under this header where it comes from.
    static constexpr std::string_view CacheHeader = "X-KV-Cache";
    static constexpr std::string_view CacheHeaderHit = "hit";
    static constexpr std::string_view CacheHeaderMiss = "miss";
    static constexpr std::array CacheStatusCodes{200, 201, 304};

    CachedHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                      std::shared_ptr<IHttpCache> httpCache,
                      std::shared_ptr<const ITimeFunctions> timeFunctions = nullptr);
    // With a cache in memory.
    CachedHttpService(std::shared_ptr<IHttpService> service, const std::shared_ptr<IExecutor> &executor,
                      std::optional<TimeSpan> maxAge = std::nullopt,
                      int32_t maxSize = std::numeric_limits<int32_t>::max(),
                      int64_t maxMemoryBytes = std::numeric_limits<int64_t>::max(),
                      std::shared_ptr<const ITimeFunctions> timeFunctions = nullptr);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

    void Invalidate(const HttpRequest<> &request) { httpCache->Invalidate(request.Uri()); }
    void InvalidateAll() { httpCache->InvalidateAll(); }

    // A copy with that value under the cache header.
    static HttpResponsePtr<> Marked(const HttpResponse<> &response, std::string_view mark);

private:
    const std::shared_ptr<IHttpService> service;
    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<IHttpCache> httpCache;
    const std::shared_ptr<const ITimeFunctions> timeFunctions;
};

inline bool FromCache(const HttpMessage &response) {
    return response.Headers().Find(CachedHttpService::CacheHeader) == CachedHttpService::CacheHeaderHit;
}

}
