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

// Of several entries with one key the first counts.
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

    // None for an empty guid, and for one that is cached as another class.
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

    // Atlases are asked for before there is a service, so they are kept for the whole process. This begins anew with
    // none, and with nobody waiting.
    static void InitializeAtlasTracking();
    void LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                    Delegate<void(SpriteAtlas *)> onComplete = {}) override;
    void RegisterSpriteAtlas(SpriteAtlas &atlas) override;

private:
    // An unknown key is an error in the log.
    WeakReference RequireReference(const std::string &key,
                                   Norvex::CallSite site = std::source_location::current()) const;
    static void DeleteFutureSpriteData(Norvex::Future<Ref<Sprite>> &load);

    Norvex::AssetService &assetService;
    std::map<std::string, WeakReference> spriteDictionary;
    // Futures, by the guid of their asset.
    std::map<std::string, std::shared_ptr<Norvex::Observable>> cachedAssets;
};

}
