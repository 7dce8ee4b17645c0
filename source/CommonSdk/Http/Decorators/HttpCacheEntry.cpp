#include "CommonSdk/Http/Decorators/HttpCacheEntry.h"

#include "CommonSdk/Caches/CacheSerializers.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"

namespace Kelvane::CommonSdk {

HttpRequestPtr<> HttpCacheEntry::Conditional(const HttpRequest<> &request) const {
    auto builder = HttpRequestBuilder<>::From(request);
    if (eTag)
        builder.Header("If-None-Match", *eTag);
    if (lastModified)
        builder.Header("If-Modified-Since", *lastModified);
    return builder.Build();
}

std::string HttpCacheEntry::ToString() const {
    return Format("{{ETag:{0},Expiration:{1},LastModified:{2},Response:{3}}}", eTag, expiration, lastModified,
                  response ? response->ToString() : "");
}

Value HttpCacheEntry::ToValue() const {
    return Dictionary{{"ETag", eTag ? Value(*eTag) : Value()},
                      {"Response", response ? response->ToValue() : Value()},
                      {"Expiration", expiration},
                      {"LastModified", lastModified ? Value(*lastModified) : Value()}};
}

HttpCacheEntry HttpCacheEntry::FromValue(const Value &form) {
    const Dictionary members = form.AsDictionary();
    return {Convert<std::optional<std::string>>(members["ETag"]), HttpResponse<>::FromValue(members["Response"]),
            Convert<int64_t>(members["Expiration"]), Convert<std::optional<std::string>>(members["LastModified"])};
}

Bytes HttpCachePersister::SerializeKey(const Uri &key) const { return UriSerializer::Instance()->Serialize(key); }

int64_t HttpCachePersister::Write(const std::filesystem::path &file, const HttpCacheEntryPtr &val) const {
    HttpCacheEntry copy = Require(val, "entry");
    const HttpResponse<> &response = Require(val->response, "response");
    const HttpBodyPtr<> body = response.Body();
    Require(body, "body");

    HttpRequestPtr<> request = response.Request();
    if (request)
        request =
            HttpRequestBuilder<>::From(*request).ClearHeaders().Headers(request->Headers().WithoutSecrets()).Build();
    copy.response =
        HttpResponseBuilder<>::Create(request).StatusCode(response.StatusCode()).Headers(response.Headers()).Build();
    const Bytes json = JsonSerializer<HttpCacheEntry>::Instance()->Serialize(copy);
    // The body is written first: after a crash in between, an old body with new validators would be confirmed for ever.
    WriteFile(BodyFile(file), *body);
    WriteFile(file, json);
    return int64_t(json.size() + body->size());
}

HttpCacheEntryPtr HttpCachePersister::Read(const std::filesystem::path &file, bool useLastAccessTime) const {
    const auto entry =
        std::make_shared<HttpCacheEntry>(JsonSerializer<HttpCacheEntry>::Instance()->Deserialize(ReadFile(file)));
    Require(entry->response, "response").SetBody(std::make_shared<Bytes>(ByteView(ReadFile(BodyFile(file))).Copy()));
    if (useLastAccessTime)
        TouchFile(file);
    return entry;
}

void HttpCachePersister::Delete(const std::filesystem::path &file) const {
    std::filesystem::remove(file);
    std::filesystem::remove(BodyFile(file));
}

std::filesystem::path HttpCachePersister::BodyFile(const std::filesystem::path &file) {
    return file.parent_path() / ('.' + file.filename().string() + ".body");
}

}
