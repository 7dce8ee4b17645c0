#pragma once

#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"
#include "CommonSdk/Http/HttpService.h"

#include <limits>

namespace Kelvane::CommonSdk {

class ITimeFunctions;

// Caches the responses to GET requests by their address. A response is served again while its "max-age" lasts. After
// that it is revalidated with the server; if the server can't be reached, the cached response isn't used. Other methods
// pass through.
class CachedHttpService : public ObsoleteHttpService {
public:
    using HttpCacheEntry = CommonSdk::HttpCacheEntry;

    // The header that tells, in every response to a GET, where the response comes from.
    static constexpr std::string_view CacheHeader = "X-KV-Cache";
    static constexpr std::string_view CacheHeaderHit = "hit";
    static constexpr std::string_view CacheHeaderMiss = "miss";
    static constexpr std::array CacheStatusCodes{200, 201, 304};

    CachedHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                      std::shared_ptr<IHttpCache> httpCache,
                      std::shared_ptr<const ITimeFunctions> timeFunctions = nullptr);
    // Uses a cache in memory.
    CachedHttpService(std::shared_ptr<IHttpService> service, const std::shared_ptr<IExecutor> &executor,
                      std::optional<TimeSpan> maxAge = std::nullopt,
                      int32_t maxSize = std::numeric_limits<int32_t>::max(),
                      int64_t maxMemoryBytes = std::numeric_limits<int64_t>::max(),
                      std::shared_ptr<const ITimeFunctions> timeFunctions = nullptr);

    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

    void Invalidate(const HttpRequest<> &request) { httpCache->Invalidate(request.Uri()); }
    void InvalidateAll() { httpCache->InvalidateAll(); }

    // A copy of the response with this value in the cache header.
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
