#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Http/HttpResponse.h"

namespace Kelvane::CommonSdk {

// A response that is kept, with what it takes to ask the server whether it still holds.
struct HttpCacheEntry {
    std::optional<std::string> eTag;
    HttpResponsePtr<> response;
    // Until when it is fresh, in milliseconds since the Unix epoch; -1 for never.
    int64_t expiration = -1;
    std::optional<std::string> lastModified;

    // It is never fresh and cannot be revalidated, so keeping it serves nobody.
    bool IsEmpty() const { return expiration < 0 && !eTag && !lastModified; }
    // The request, asking for an answer only if that differs from this one.
    HttpRequestPtr<> Conditional(const HttpRequest<> &request) const;

    std::string ToString() const;
    Value ToValue() const;
    static HttpCacheEntry FromValue(const Value &form);
};
using HttpCacheEntryPtr = std::shared_ptr<HttpCacheEntry>;
using IHttpCache = ICache<Uri, HttpCacheEntryPtr>;

// Writes an entry as JSON, without the secrets of its request, and its body as it came into a hidden file beside that.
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
