#include "CommonSdk/Http/Decorators/CachedHttpService.h"

#include "CommonSdk/Caches/MemoryCache.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/HttpFutureExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

namespace {

Logger &CachedLog() {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Http.CachedHttpService");
    return log;
}

using CacheDirectives = std::map<std::string, std::string, LessIgnoringCase>;

CacheDirectives ParseCacheControl(std::string_view header) {
    CacheDirectives directives;
    for (const std::string &piece : Split(header, ',')) {
        const std::vector<std::string> parts = Split(piece, '=');
        directives.insert_or_assign(Trim(parts[0]), parts.size() > 1 ? Trim(parts[1]) : "");
    }
    return directives;
}

int64_t ExpirationBy(const CacheDirectives &directives, int64_t now) {
    constexpr int64_t longestSeconds = 1'000'000'000'000;
    const auto maxAge = directives.find("max-age");
    if (maxAge == directives.end())
        return -1;
    return now + 1000 * std::clamp(Parse<int64_t>(maxAge->second), -longestSeconds, longestSeconds);
}

// Caches a response with the status 200, 201 or 304. `known` is the entry that the cache has already, or null.
void StoreAnswer(IHttpCache &cache, const HttpResponse<> &response, const HttpCacheEntryPtr &known, int64_t now) {
    const HttpHeaders &headers = response.Headers();
    const CacheDirectives directives = ParseCacheControl(headers.Find("Cache-Control").value_or(""));
    const bool noStore = directives.contains("no-store");
    const int64_t expiration = ExpirationBy(directives, now);
    if (!response.Request())
        return;
    const Uri &key = response.Request()->Uri();

    HttpCacheEntryPtr entry = known;
    if (response.StatusCode() == 304) {
        if (noStore || !entry || entry->expiration == expiration)
            return;
        entry->expiration = expiration;
    } else {
        entry = std::make_shared<HttpCacheEntry>(
            HttpCacheEntry{headers.Find("ETag"), CachedHttpService::Marked(response, CachedHttpService::CacheHeaderHit),
                           expiration, headers.Find("Last-Modified")});
        if (noStore || entry->IsEmpty())
            return cache.Invalidate(key);
    }
    cache.Put(key, entry);
    if (!response.Request()->LoggingDisabled())
        CachedLog().Trace([&] { return "HTTP Cache Entry: " + entry->ToString(); });
}

std::shared_ptr<IHttpCache> MakeMemoryCache(std::shared_ptr<IExecutor> executor, std::optional<TimeSpan> maxAge,
                                            int32_t maxSize, int64_t maxMemoryBytes) {
    const auto cache = std::make_shared<MemoryCache<Uri, HttpCacheEntryPtr>>();
    cache->SetExecutor(std::move(executor));
    cache->SetMaxAge(maxAge);
    cache->SetMaxSize(maxSize);
    cache->SetMaxBytes(maxMemoryBytes);
    cache->SetPruneEvery(maxSize / 4);
    return cache;
}

}

CachedHttpService::CachedHttpService(std::shared_ptr<IHttpService> service, std::shared_ptr<IExecutor> executor,
                                     std::shared_ptr<IHttpCache> httpCache,
                                     std::shared_ptr<const ITimeFunctions> timeFunctions)
    : service(std::move(service)), executor(std::move(executor)), httpCache(std::move(httpCache)),
      timeFunctions(timeFunctions ? std::move(timeFunctions) : TimeFunctions::Instance()) {}

CachedHttpService::CachedHttpService(std::shared_ptr<IHttpService> service, const std::shared_ptr<IExecutor> &executor,
                                     std::optional<TimeSpan> maxAge, int32_t maxSize, int64_t maxMemoryBytes,
                                     std::shared_ptr<const ITimeFunctions> timeFunctions)
    : CachedHttpService(std::move(service), executor, MakeMemoryCache(executor, maxAge, maxSize, maxMemoryBytes),
                        std::move(timeFunctions)) {}

HttpFuture<> CachedHttpService::Request(const HttpRequestPtr<> &request) {
    if (request->Method() != HttpRequestMethod::GET)
        return service->Request(request);
    const HttpCacheEntryPtr entry = httpCache->Get(request->Uri());
    if (const int64_t now = timeFunctions->CurrentTimeMillis(); entry && entry->expiration >= now) {
        CachedLog().Debug("Cache hit for {0}, expires in {1} ms.", request->Uri(), entry->expiration - now);
        return CompletedFuture(*executor, entry->response);
    }
    CachedLog().Debug(entry ? "Expired cache hit for {0}" : "Cache miss for {0}", request->Uri());

    const HttpFuture<> sent = service->Request(entry ? entry->Conditional(*request) : request);
    const auto store = [entry, cache = httpCache, time = timeFunctions](const HttpResponsePtr<> &response) {
        StoreAnswer(*cache, *response, entry, time->CurrentTimeMillis());
    };
    return OnStatus(sent, std::set<HttpStatus>(CacheStatusCodes.begin(), CacheStatusCodes.end()), store)
        ->Then([entry, request](const HttpResponsePtr<> &response) {
            if (response->StatusCode() != 304 || !entry)
                return Marked(*response, CacheHeaderMiss);
            CachedLog().Debug("GET returned 304 for {0}, using cached response.", request->Uri());
            return entry->response;
        });
}

HttpResponsePtr<> CachedHttpService::Marked(const HttpResponse<> &response, std::string_view mark) {
    return HttpResponseBuilder<>::From(response).AddHeader(CacheHeader, mark).Build();
}

}
