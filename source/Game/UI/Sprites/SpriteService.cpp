/*
 * Looks sprites up by key, loads them by guid with an optional cache, and matches atlases with the
 * requests for them. A key leads through the dictionary, which is filled once in the constructor,
 * to a reference, whose guid is the key of the cache. Atlases take a separate path: a process-wide
 * tracker holds the registered atlases and the unanswered requests, so that either side may come
 * first. The installer passes the dictionary asset to the service through its Config.
 */
#include "Game/UI/Sprites/SpriteService.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using Norvex::Services;

// --- Sprites ---

SpriteService::SpriteService(const Config &config, Norvex::AssetService &assetService) : assetService(assetService) {
    // Without a dictionary, the service knows no keys but can still load by reference.
    if (!config.spriteDictionary)
        return;
    for (const auto &[key, sprite] : config.spriteDictionary->spriteData) {
        if (spriteDictionary.emplace(key, sprite).second)
            continue;
        Services::GetLogger<SpriteService>().Warn("SpriteService: Duplicate key [{0}] found in Sprite Dictionary.",
                                                  key);
    }
}

WeakReference SpriteService::GetSpriteReference(const std::string &key) const {
    if (const auto found = spriteDictionary.find(key); found != spriteDictionary.end())
        return found->second;
    Services::GetLogger<SpriteService>().Warn("SpriteService: Key [{0}] was not found in Sprite Dictionary!", key);
    return {};
}

WeakReference SpriteService::RequireReference(const std::string &key, Norvex::CallSite site) const {
    // An empty key gives an empty reference without logging anything.
    if (key.empty())
        return {};
    const WeakReference reference = GetSpriteReference(key);
    // Asks the dictionary instead of testing the reference, because a known key may hold an empty
    // reference. An unknown key logs both the warning from GetSpriteReference and this error.
    if (!ContainsKey(key))
        Services::GetLogger<SpriteService>().Error(
            {"SpriteService: Could not find a weakReference from SpriteDictionary for sprite key: " + key +
                 ". Try adding this key to the SpriteDictionary in SpriteServiceInstaller.",
             site});
    return reference;
}

bool SpriteService::TryRemoveSpriteFromCache(const WeakReference &reference, bool deleteData) {
    // Extracting ends the caching, but the node keeps its share of the future until the method
    // returns, so that the future can still be used below.
    const auto removed = cachedAssets.extract(reference.GUID());
    auto *load = removed ? dynamic_cast<Norvex::Future<Ref<Sprite>> *>(removed.mapped().get()) : nullptr;
    if (load && deleteData)
        DeleteFutureSpriteData(*load);
    return load != nullptr;
}

// Also unloads the sprite's texture, unless it is a sheet that other sprites use too.
void SpriteService::DeleteFutureSpriteData(Norvex::Future<Ref<Sprite>> &load) {
    // Cleared first, so that earlier listeners aren't handed a sprite that is about to be
    // unloaded. Clearing later could remove the listener that does the unloading.
    load.ClearListeners();
    load.WithValue([](const Ref<Sprite> &sprite) {
        if (sprite && !sprite->Identifier().empty())
            ContentLoader::Current().Unload(std::string(sprite->Identifier()));
    });
}

// --- Atlases ---

namespace {

class AtlasTracking : public Target {
public:
    using Answer = Delegate<void(SpriteAtlas *)>;

    AtlasTracking() {
        // Subscribes when the tracker is constructed. Clear empties the maps but leaves this
        // subscription in place.
        SpriteAtlasManager::Current().AtlasRequested.Add(Delegate(this, &AtlasTracking::OnSpriteAtlasRequested));
    }

    void Register(SpriteAtlas &atlas) {
        // The entry may exist and still be null, since OnSpriteAtlasRequested creates one when it
        // looks up an unknown tag. A later atlas with the same name doesn't replace the first.
        if (Ref<SpriteAtlas> &registered = registeredSpriteAtlases[atlas.Name()]; !registered)
            registered = &atlas;
        // The request leaves the map before it is answered, so that registering another atlas of
        // that name doesn't answer it again.
        if (const auto request = spriteAtlasRequests.extract(atlas.Name()))
            request.mapped()(&atlas);
    }
    void Clear() {
        spriteAtlasRequests.clear();
        registeredSpriteAtlases.clear();
    }

private:
    void OnSpriteAtlasRequested(const std::string &tag, Answer answer) {
        if (const Ref<SpriteAtlas> atlas = registeredSpriteAtlases[tag])
            answer(atlas.Get());
        else
            spriteAtlasRequests.emplace(tag, std::move(answer));
    }

    std::map<std::string, Answer> spriteAtlasRequests;
    std::map<std::string, Ref<SpriteAtlas>> registeredSpriteAtlases;
};
constinit ProcessWide<AtlasTracking> atlasTracking;

}

void SpriteService::InitializeAtlasTracking() { atlasTracking.Get().Clear(); }

void SpriteService::RegisterSpriteAtlas(SpriteAtlas &atlas) { atlasTracking.Get().Register(atlas); }

void SpriteService::LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                               Delegate<void(SpriteAtlas *)> onComplete) {
    // A failed load registers nothing but still reaches onComplete, as null.
    const auto onLoaded = [this, onComplete](const Ref<SpriteAtlas> &atlas) {
        if (atlas)
            RegisterSpriteAtlas(*atlas);
        if (onComplete)
            onComplete(atlas.Get());
    };
    assetService.Load<SpriteAtlas>(reference.GUID())->WithValue({this, onLoaded});
}

// --- Installing ---

class SpriteServiceInstaller final : public Norvex::AbstractServiceInstaller<ISpriteService, SpriteService> {
public:
    static void Describe(TypeDescription<SpriteServiceInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&SpriteServiceInstaller::spriteDictionary>();
    }

private:
    void SetConfigurationObject() override {
        Services().GetServiceConfigurationObject<ISpriteService, SpriteService::Config>()->spriteDictionary =
            spriteDictionary;
    }

    Ref<SpriteDictionary> spriteDictionary;
};

void SpriteData::Describe(TypeDescription<SpriteData> type) { type.Fields<&SpriteData::key, &SpriteData::sprite>(); }
void SpriteDictionary::Describe(TypeDescription<SpriteDictionary> type) {
    type.Base<DataAsset>().Fields<&SpriteDictionary::spriteData>();
}
void SpriteService::Describe(TypeDescription<SpriteService> type) {
    type.Interface<ISpriteService>().Constructor<const Config &, Norvex::AssetService &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(SpriteDictionary, "Tarrowby.SpriteDictionary")
DESCRIBED_TYPE(SpriteService, "Tarrowby.SpriteService")
DESCRIBED_TYPE(SpriteServiceInstaller, "Tarrowby.SpriteServiceInstaller")

}
