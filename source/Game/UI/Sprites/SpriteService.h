#pragma once

#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"

#include <map>

namespace Tarrowby {

struct SpriteData {
    std::string key;
    WeakReference sprite;

    static void Describe(TypeDescription<SpriteData> type);
};

// The game's sprites by key. If several entries have the same key, the first one is used.
class SpriteDictionary final : public DataAsset {
public:
    std::vector<SpriteData> spriteData;

    static void Describe(TypeDescription<SpriteDictionary> type);
};

class SpriteService final : public ISpriteService, public Target {
public:
    struct Config {
        Ref<SpriteDictionary> spriteDictionary;
    };

    SpriteService(const Config &config, Norvex::AssetService &assetService);
    static void Describe(TypeDescription<SpriteService> type);

    bool ContainsKey(const std::string &key) const override { return spriteDictionary.contains(key); }
    WeakReference GetSpriteReference(const std::string &key) const override;

    SpriteLoad TryLoadSprite(const WeakReference &reference, bool cacheAsset) override {
        return LoadAndCacheAsset<Sprite>(reference.GUID(), cacheAsset);
    }
    SpriteLoad TryLoadSprite(const std::string &key, bool cacheAsset) override {
        return TryLoadSprite(RequireReference(key), cacheAsset);
    }
    bool TryRemoveSpriteFromCache(const WeakReference &reference, bool deleteData) override;
    bool TryRemoveSpriteFromCache(const std::string &key, bool deleteData) override {
        return TryRemoveSpriteFromCache(RequireReference(key), deleteData);
    }
    void ClearAssetCache() override { cachedAssets.clear(); }

    // Null for an empty guid, and for a guid that is cached as an asset of another class.
    template <typename T>
    Norvex::AssetService::Loaded<T> LoadAndCacheAsset(const std::string &guid, bool cacheAsset) {
        if (guid.empty())
            return nullptr;
        if (const auto cached = cachedAssets.find(guid); cached != cachedAssets.end())
            return std::dynamic_pointer_cast<Norvex::Future<Ref<T>>>(cached->second);
        const auto load = assetService.Load<T>(guid);
        if (cacheAsset)
            cachedAssets.emplace(guid, load);
        return load;
    }

    // Clears the list of atlases, and the requests that wait for an atlas. The list is kept for the whole process,
    // since atlases are requested before there is a service.
    static void InitializeAtlasTracking();
    void LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                    Delegate<void(SpriteAtlas *)> onComplete = {}) override;
    void RegisterSpriteAtlas(SpriteAtlas &atlas) override;

private:
    // Logs an error for an unknown key.
    WeakReference RequireReference(const std::string &key,
                                   Norvex::CallSite site = std::source_location::current()) const;
    static void DeleteFutureSpriteData(Norvex::Future<Ref<Sprite>> &load);

    Norvex::AssetService &assetService;
    std::map<std::string, WeakReference> spriteDictionary;
    // The futures of the cached assets, by guid.
    std::map<std::string, std::shared_ptr<Norvex::Observable>> cachedAssets;
};

}
