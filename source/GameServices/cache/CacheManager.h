#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Signal.h"

namespace gs::cache {

class CacheAsset {
public:
    virtual ~CacheAsset() = default;

    virtual const Bytes &Data() const = 0;
    // Milliseconds until it expires; negative afterwards.
    virtual int64_t TTL() const = 0;
    virtual void Del() = 0;
};

struct CacheEventArgs {
    std::string Key;
    // Both may be null.
    std::shared_ptr<CacheAsset> Asset;
    std::exception_ptr Error;
};

// Keeps downloaded assets on the device for a while. It answers through its events, on the main thread.
class CacheManager {
public:
    using Event = Signal<CacheManager, const CacheEventArgs &>;

    virtual ~CacheManager() = default;

    virtual bool HasAsset(const std::string &key) const = 0;
    // In bytes.
    virtual int64_t CurrentUsage() const = 0;
    virtual int32_t Count() const = 0;

    virtual void GetAsset(const std::string &key) = 0;
    Event AssetFound;
    Event AssetMissing;

    virtual void Cache(const std::string &key, std::shared_ptr<const Bytes> bytes) = 0;
    Event AssetCacheSuccess;
    Event AssetCacheFailure;

    virtual void DeleteAsset(const std::string &key) = 0;
    Event AssetDeleteSuccess;
    Event AssetDeleteFailure;

protected:
    static void Raise(const Event &event, const CacheEventArgs &args) { event.Raise(args); }
};

}
