#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Drawing/SpriteAtlas.h"

namespace Tarrowby {

// Finds sprites by the keys that the configuration names them with.
class ISpriteService {
public:
    using SpriteLoad = std::shared_ptr<Norvex::Future<Ref<Sprite>>>;

    virtual ~ISpriteService() = default;

    virtual bool ContainsKey(const std::string &key) const = 0;
    // Empty for an unknown key.
    virtual WeakReference GetSpriteReference(const std::string &key) const = 0;

    // None for an empty reference and an unknown key. A load that was cached is shared by all who ask later.
    virtual SpriteLoad TryLoadSprite(const WeakReference &reference, bool cacheAsset) = 0;
    virtual SpriteLoad TryLoadSprite(const std::string &key, bool cacheAsset) = 0;
    // Whether a sprite was cached. With its data it is unloaded, also for those who show it, and nobody who still waits
    // for it is called.
    virtual bool TryRemoveSpriteFromCache(const WeakReference &reference, bool deleteData) = 0;
    virtual bool TryRemoveSpriteFromCache(const std::string &key, bool deleteData) = 0;
    // Unloads nothing.
    virtual void ClearAssetCache() = 0;

    // It answers the requests for its name from then on. The first of a name stays.
    virtual void LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                            Delegate<void(SpriteAtlas *)> onComplete = {}) = 0;
    virtual void RegisterSpriteAtlas(SpriteAtlas &atlas) = 0;
};

}
