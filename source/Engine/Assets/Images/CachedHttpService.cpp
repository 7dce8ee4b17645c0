/*
 * Puts a cache in front of a raw HTTP service. A fresh entry is answered at once without a
 * request. Otherwise the server is asked, conditionally if an outdated entry exists, and its
 * answer decides whether that entry is renewed, replaced, dropped or left alone. Times are
 * absolute milliseconds, computed when the answer arrives.
 */
#include "Engine/Assets/Images/CachedHttpService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/Decorators/CachedHttpService.h"
#include "CommonSdk/Utils/TimeFunctions.h"

namespace Norvex::HttpCache {

namespace {

using Marks = Sdk::CachedHttpService;

// Returns how long an answer stays fresh, in milliseconds.
int64_t FreshnessOf(const Sdk::HttpHeaders &headers, double defaultHours) {
    constexpr std::string_view directive = "max-age=";
    const std::string control = headers.Find("Cache-Control").value_or("");
    if (const size_t found = control.find(directive); found != control.npos) {
        const size_t start = found + directive.size();
        // Takes the digits up to the next other character: "max-age=600, public" gives "600", and
        // so 600,000 ms. If the digits end the header, the count becomes huge and substr cuts it
        // to what is there.
        const std::string digits = control.substr(start, control.find_first_not_of("0123456789", start) - start);
        // Without digits the default applies, where 12 hours make 43,200,000 ms. A number too big
        // for 32 bits counts as the largest one instead, and is widened before the multiplication
        // so that it can't overflow.
        if (!digits.empty())
            return 1000 * int64_t(TryParse<int32_t>(digits).value_or(std::numeric_limits<int32_t>::max()));
    }
    return int64_t(defaultHours * 3'600'000);
}

// Caches the server's answer if possible, and returns the response that the caller gets. `stale` is the outdated entry
// of the cache, or null.
Sdk::HttpResponsePtr<> TakeUp(Sdk::IHttpCache &cache, const Uri &url, const Sdk::HttpCacheEntryPtr &stale,
                              const Sdk::HttpResponse<> &answer, int64_t expiration) {
    // A 304 has no body, so the caller gets the stored response. The entry is written again only
    // if its expiration has changed.
    if (answer.StatusCode() == 304 && stale) {
        if (std::exchange(stale->expiration, expiration) != expiration)
            cache.Put(url, stale);
        return stale->response;
    }
    if (answer.StatusCode() == 200 || answer.StatusCode() == 201) {
        // The stored copy is marked as a hit in advance, because it will be read from the cache.
        // The caller of this first request gets a copy marked as a miss.
        const auto entry = std::make_shared<Sdk::HttpCacheEntry>(
            Sdk::HttpCacheEntry{answer.Headers().Find("ETag"), Marks::Marked(answer, Marks::CacheHeaderHit), expiration,
                                answer.Headers().Find("Last-Modified")});
        // An empty entry isn't stored, and the older one must go too, or it would outlive the
        // answer that replaced it.
        if (entry->IsEmpty())
            cache.Invalidate(url);
        else
            cache.Put(url, entry);
    }
    // Answers with other statuses, such as 404 or 500, end up here without touching the cache.
    return Marks::Marked(answer, Marks::CacheHeaderMiss);
}

}

CachedHttpService::CachedHttpService(std::shared_ptr<Sdk::IHttpCache> cache,
                                     std::shared_ptr<Sdk::IHttpService> rawService,
                                     std::shared_ptr<Sdk::IExecutor> executor,
                                     std::shared_ptr<const Sdk::ITimeFunctions> timeFunctions)
    : cache(std::move(cache)), rawService(std::move(rawService)), executor(std::move(executor)),
      timeFunctions(std::move(timeFunctions)) {}

Sdk::HttpFuture<> CachedHttpService::Get(const Uri &url) {
    const Sdk::HttpCacheEntryPtr entry = cache->Get(url);
    if (entry && entry->expiration >= timeFunctions->CurrentTimeMillis())
        return Sdk::CompletedFuture(*executor, entry->response);
    const Sdk::HttpRequestPtr<> request = Sdk::HttpRequestBuilder<>::Get(url).Build();
    // The callback holds the cache and clock itself and a copy of the default, so it doesn't need
    // this object to be alive. Changing DefaultExpiration later doesn't affect requests under way.
    return rawService->Request(entry ? entry->Conditional(*request) : request)
        ->Then([cache = cache, time = timeFunctions, hours = DefaultExpiration, url,
                entry](const Sdk::HttpResponsePtr<> &answer) {
            return TakeUp(*cache, url, entry, *answer,
                          time->CurrentTimeMillis() + FreshnessOf(answer->Headers(), hours));
        });
}

}
