#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Http/HttpResponse.h"

namespace Kelvane::CommonSdk {

// A cached response, with what is needed to ask the server whether it is still valid.
struct HttpCacheEntry {
    std::optional<std::string> eTag;
    HttpResponsePtr<> response;
    // The time until which the response is fresh, in milliseconds since the Unix epoch; -1 if it is never fresh.
    int64_t expiration = -1;
    std::optional<std::string> lastModified;

    // Whether the response is never fresh and cannot be revalidated: then caching it is useless.
    bool IsEmpty() const { return expiration < 0 && !eTag && !lastModified; }
    // The request with headers that ask for a response only if it differs from this one.
    HttpRequestPtr<> Conditional(const HttpRequest<> &request) const;

    std::string ToString() const;
    Value ToValue() const;
    static HttpCacheEntry FromValue(const Value &form);
};
using HttpCacheEntryPtr = std::shared_ptr<HttpCacheEntry>;
using IHttpCache = ICache<Uri, HttpCacheEntryPtr>;

// Writes an entry as JSON, without the secrets of its request. The unchanged body goes into a hidden file next to it.
class HttpCachePersister : public ICachePersister<Uri, HttpCacheEntryPtr> {
public:
    Bytes SerializeKey(const Uri &key) const override;
    int64_t Write(const std::filesystem::path &file, const HttpCacheEntryPtr &val) const override;
    HttpCacheEntryPtr Read(const std::filesystem::path &file, bool useLastAccessTime) const override;
    void Delete(const std::filesystem::path &file) const override;

private:
    static std::filesystem::path BodyFile(const std::filesystem::path &file);
};

}
