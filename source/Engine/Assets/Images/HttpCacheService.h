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

// The named caches of pictures from the web, such as those of friends. Each has a folder and limits of its own.
//
//     caches->DefaultImageCache().GetTexture(address, Delegate(this, &Portrait::Show));
class HttpCacheService {
public:
    struct Config {
        struct CacheConfig {
            std::string Name;
            // For how long an answer without a "max-age" is served without asking.
            double DefaultExpirationHours = 12;
            // After this it is gone.
            double MaxAgeHours = 48;
            int32_t MaxSize = 10'000;
            int64_t MaxMegabytes = 100;
            double PruneFrequencyMinutes = 45;
            // Reading an entry makes it young again.
            bool UseLastAccessTime = false;
            static void Describe(TypeDescription<CacheConfig> type);
        };

        // Its name is always "default".
        CacheConfig DefaultCache;
        std::vector<CacheConfig> AdditionalCaches;
        static void Describe(TypeDescription<Config> type);
    };

    // One of three: the picture, the status of an answer that has none, or why there is no answer or it is no picture.
    struct Result {
        std::shared_ptr<Texture2D> Texture = nullptr;
        int32_t StatusCode = -1;
        std::exception_ptr Exception = nullptr;

        bool DidSucceed() const { return Texture && Texture->IsAlive(); }
    };

    // What a routine waits on, to read the value then.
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
    // One of the additional ones, or a MissingKeyError.
    HttpImageCache &GetImageCache(const std::string &name) const;
    // In place of one of that name.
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

    // It always calls back; within the call where the picture is cached and fresh.
    void GetTexture(const std::string &url, const Callback &onComplete) { GetTexture(url, nullptr, onComplete); }
    // Into that texture, which may be none.
    void GetTexture(const std::string &url, const std::shared_ptr<Texture2D> &texture, const Callback &onComplete);
    std::shared_ptr<HttpCacheService::ResultEnumerator<Result>>
    GetTextureAsync(const std::string &url, const std::shared_ptr<Texture2D> &texture = nullptr);

    void Invalidate(const std::string &url);
    void InvalidateAll();

private:
    std::shared_ptr<HttpCache::CachedHttpService> service;
};

}
