#pragma once

#include "Foundation/Types.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Frames/Routine.h"

#include <map>

namespace Norvex {

class HttpImageCache;
namespace HttpCache {
class CachedHttpService;
}

// The named caches of pictures from the web, such as those of friends. Each cache has its own folder and limits.
//
//     caches->DefaultImageCache().GetTexture(address, Delegate(this, &Portrait::Show));
class HttpCacheService {
public:
    struct Config {
        struct CacheConfig {
            std::string Name;
            // How long an answer without a "max-age" is served before the server is asked again.
            double DefaultExpirationHours = 12;
            // Entries older than this are deleted.
            double MaxAgeHours = 48;
            int32_t MaxSize = 10'000;
            int64_t MaxMegabytes = 100;
            double PruneFrequencyMinutes = 45;
            // Whether the age of an entry counts from when it was last read.
            bool UseLastAccessTime = false;
            static void Describe(TypeDescription<CacheConfig> type);
        };

        // The name of this cache is always "default".
        CacheConfig DefaultCache;
        std::vector<CacheConfig> AdditionalCaches;
        static void Describe(TypeDescription<Config> type);
    };

    // Holds either the picture, the status of an answer without a picture, or the error if there is no answer or no
    // valid picture in it.
    struct Result {
        std::shared_ptr<Texture2D> Texture = nullptr;
        int32_t StatusCode = -1;
        std::exception_ptr Exception = nullptr;

        bool DidSucceed() const { return Texture && Texture->IsAlive(); }
    };

    // Lets a routine wait for the value, and read it then.
    template <typename T>
    class ResultEnumerator : public IWaitable {
    public:
        const T &Value() const { return value.value(); }
        void SetValue(T given) { value = std::move(given); }
        bool IsOver() const override { return value.has_value(); }

    private:
        std::optional<T> value;
    };

    explicit HttpCacheService(const Config &config);
    ~HttpCacheService();
    static void Describe(TypeDescription<HttpCacheService> type);

    HttpImageCache &DefaultImageCache() const { return *defaultImageCache; }
    // Returns one of the additional caches. Throws a MissingKeyError for an unknown name.
    HttpImageCache &GetImageCache(const std::string &name) const;
    // Creates an additional cache. It replaces an existing one of the same name.
    HttpImageCache &CreateImageCache(const Config::CacheConfig &config);

private:
    std::unique_ptr<HttpImageCache> defaultImageCache;
    std::map<std::string, std::unique_ptr<HttpImageCache>> imageCaches;
};

class HttpImageCache {
public:
    using Result = HttpCacheService::Result;
    using Callback = Delegate<void(const Result &result)>;

    explicit HttpImageCache(const HttpCacheService::Config::CacheConfig &config);

    // Always calls back: before this function returns if the picture is cached and fresh, otherwise later.
    void GetTexture(const std::string &url, const Callback &onComplete) { GetTexture(url, nullptr, onComplete); }
    // Loads the picture into this texture; null makes a new one.
    void GetTexture(const std::string &url, const std::shared_ptr<Texture2D> &texture, const Callback &onComplete);
    std::shared_ptr<HttpCacheService::ResultEnumerator<Result>>
    GetTextureAsync(const std::string &url, const std::shared_ptr<Texture2D> &texture = nullptr);

    void Invalidate(const std::string &url);
    void InvalidateAll();

private:
    std::shared_ptr<HttpCache::CachedHttpService> service;
};

}
