/*
 * Serves pictures from the web through named caches on disk. Each image cache joins a file cache
 * to an HTTP service that knows about freshness, then decodes the answer into a texture. Every
 * outcome, whether picture, bad status or error, reaches the caller as one Result, through a
 * callback or a waitable object. The service owns the caches, and keeps the default one apart from
 * the additional ones. The installer at the end passes on the configuration.
 */
#include "Engine/Assets/Images/HttpCacheService.h"

#include "CommonSdk/Caches/FileSystemCache.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Assets/Images/CachedHttpService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Norvex {

namespace {

namespace Sdk = Kelvane::CommonSdk;
using ImageCacheConfig = HttpCacheService::Config::CacheConfig;

// The name becomes the folder, so caches need different names to keep their files apart. A cache
// created again under the same name uses the same folder.
std::shared_ptr<Sdk::IHttpCache> MakeImageFiles(const ImageCacheConfig &config, const Sdk::ICommonInjector &common) {
    const auto files = std::make_shared<Sdk::FileSystemCache<Uri, Sdk::HttpCacheEntryPtr>>(
        std::filesystem::path(common.CommonSettings()->applicationCachePath) / "http-cache" / config.Name,
        std::make_shared<HttpCache::HttpCachePersister>(), common.Executor().Value());
    files->SetMaxAge(TimeSpan::FromHours(config.MaxAgeHours));
    files->SetMaxSize(config.MaxSize);
    // Megabytes are decimal here: 100 gives 100,000,000 bytes.
    files->SetMaxBytes(config.MaxMegabytes * 1'000'000);
    files->SetPruneFrequency(TimeSpan::FromMinutes(config.PruneFrequencyMinutes));
    files->SetUseLastAccessTime(config.UseLastAccessTime);
    return files;
}

// A bad status is returned before the texture is touched, so a texture given by the caller keeps
// its content then. On success the status stays at -1, so callers should test DidSucceed rather
// than the code.
HttpCacheService::Result PictureIn(const Sdk::HttpResponse<> &answer, const std::shared_ptr<Texture2D> &texture) {
    if (!answer.IsSuccess())
        return {.StatusCode = answer.StatusCode()};
    // A missing body is treated as an empty file, so the decoder decides what to do with it.
    const ByteView file = answer.Body() ? ByteView(*answer.Body()) : ByteView();
    if (!texture)
        return {Texture2D::Decode(file)};
    texture->LoadImage(file);
    return {texture};
}

}

// The injector is local to this constructor; the HTTP service keeps the parts that it is given.
HttpImageCache::HttpImageCache(const ImageCacheConfig &config) {
    const std::shared_ptr<Sdk::ICommonInjector> common = Sdk::CommonInjector::Create();
    service = std::make_shared<HttpCache::CachedHttpService>(
        MakeImageFiles(config, *common), common->RawHttpService().Value(), common->Executor().Value(),
        common->TimeFunctions().Value());
    service->DefaultExpiration = config.DefaultExpirationHours;
}

void HttpImageCache::GetTexture(const std::string &url, const std::shared_ptr<Texture2D> &texture,
                                const Callback &onComplete) {
    const std::optional<Uri> address = Uri::TryParse(url);
    // A malformed address is reported at once, before the function returns, and no request is
    // made.
    if (!address)
        return onComplete({.Exception = std::make_exception_ptr(FormatError("No address of a picture"))});
    // Captures the service and the texture themselves, so both last until the answer is handled,
    // even if this image cache is replaced meanwhile.
    const auto decode = [service = service, address, texture](const Sdk::HttpResponsePtr<> &answer) {
        try {
            return PictureIn(*answer, texture);
        } catch (const FormatError &) {
            // Removes the damaged picture from the cache, which would otherwise serve it again for hours.
            service->Invalidate(*address);
            // Passes the error on to the Recover step below, which turns it into a Result.
            throw;
        }
    };
    // Recover stands after decoding and before the callback. It therefore catches both request and
    // decoding errors, while an exception thrown by the callback can't cause a second call.
    service->Get(*address)
        ->Then(decode)
        ->Recover([](const std::exception_ptr &error) { return Result{.Exception = error}; })
        ->Then([onComplete](const Result &result) { onComplete(result); });
}

std::shared_ptr<HttpCacheService::ResultEnumerator<HttpCacheService::Result>>
HttpImageCache::GetTextureAsync(const std::string &url, const std::shared_ptr<Texture2D> &texture) {
    // The callback and the caller share this object. It may already be over when it is returned,
    // if the picture was fresh in the cache.
    const auto waitable = std::make_shared<HttpCacheService::ResultEnumerator<Result>>();
    GetTexture(url, texture, [waitable](const Result &result) { waitable->SetValue(result); });
    return waitable;
}

// A malformed address is ignored, as nothing can have been cached under it.
void HttpImageCache::Invalidate(const std::string &url) {
    if (const std::optional<Uri> address = Uri::TryParse(url))
        service->Invalidate(*address);
}

void HttpImageCache::InvalidateAll() { service->InvalidateAll(); }

HttpCacheService::HttpCacheService(const Config &config) {
    // Works on a copy, since the configuration is constant and its name must be overridden. The
    // default cache isn't put in the map, so GetImageCache("default") throws unless an additional
    // cache has that name.
    ImageCacheConfig byDefault = config.DefaultCache;
    byDefault.Name = "default";
    defaultImageCache = std::make_unique<HttpImageCache>(byDefault);
    for (const ImageCacheConfig &additional : config.AdditionalCaches)
        CreateImageCache(additional);
}

// The header only declares HttpImageCache ahead of this class. The destructor, which deletes such
// objects, is defined here, where the type is complete.
HttpCacheService::~HttpCacheService() = default;

HttpImageCache &HttpCacheService::GetImageCache(const std::string &name) const {
    const auto found = imageCaches.find(name);
    if (found == imageCaches.end())
        throw MissingKeyError("There is no image cache \"" + name + "\"");
    return *found->second;
}

// Replacing a cache destroys the old one, so references to it that were handed out earlier become
// invalid. Requests already under way still finish, because they hold the inner service.
HttpImageCache &HttpCacheService::CreateImageCache(const ImageCacheConfig &config) {
    return *(imageCaches[config.Name] = std::make_unique<HttpImageCache>(config));
}

void HttpCacheService::Config::CacheConfig::Describe(TypeDescription<CacheConfig> type) {
    type.Fields<&CacheConfig::Name, &CacheConfig::DefaultExpirationHours, &CacheConfig::MaxAgeHours,
                &CacheConfig::MaxSize, &CacheConfig::MaxMegabytes, &CacheConfig::PruneFrequencyMinutes,
                &CacheConfig::UseLastAccessTime>();
}

void HttpCacheService::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::DefaultCache, &Config::AdditionalCaches>();
}

// The constructor takes the same Config type that the installer below provides.
void HttpCacheService::Describe(TypeDescription<HttpCacheService> type) {
    type.Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(HttpCacheService, "Norvex.HttpCacheService")

class HttpCacheServiceInstaller final : public AbstractServiceInstaller<HttpCacheService> {
public:
    static void Describe(TypeDescription<HttpCacheServiceInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&HttpCacheServiceInstaller::config>();
    }

protected:
    void SetConfigurationObject() override {
        // Hands over a copy, so the service's configuration doesn't depend on the installer's
        // lifetime.
        Services().SetServiceConfigurationObject<HttpCacheService>(std::make_shared<HttpCacheService::Config>(config));
    }

private:
    HttpCacheService::Config config;
};
DESCRIBED_TYPE(HttpCacheServiceInstaller, "Norvex.HttpCacheServiceInstaller")

}
