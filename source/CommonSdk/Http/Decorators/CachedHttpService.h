#pragma once

#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"
#include "CommonSdk/Http/HttpService.h"

#include <limits>

namespace Kelvane::CommonSdk {

class ITimeFunctions;

// Caches the responses to GET requests, by address. Once a response's "max-age" is over, the server is asked whether it
// is still valid; if the server can't be reached, the request fails. Other requests pass through.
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
