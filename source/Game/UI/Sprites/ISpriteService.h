#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Drawing/SpriteAtlas.h"

namespace Tarrowby {

// Finds sprites by their keys in the configuration.
class ISpriteService {
public:
    using SpriteLoad = std::shared_ptr<Norvex::Future<Ref<Sprite>>>;

    virtual ~ISpriteService() = default;

    virtual bool ContainsKey(const std::string &key) const = 0;
    // Empty for an unknown key.
    virtual WeakReference GetSpriteReference(const std::string &key) const = 0;

    // Null for an empty reference or an unknown key. With cacheAsset, later calls get the same load.
    virtual SpriteLoad TryLoadSprite(const WeakReference &reference, bool cacheAsset) = 0;
    virtual SpriteLoad TryLoadSprite(const std::string &key, bool cacheAsset) = 0;
    // Returns whether the sprite was cached. With deleteData, the sprite is also unloaded, even if it is still shown,
    // and callers that wait for it are no longer called back.
    virtual bool TryRemoveSpriteFromCache(const WeakReference &reference, bool deleteData) = 0;
    virtual bool TryRemoveSpriteFromCache(const std::string &key, bool deleteData) = 0;
    // Forgets the cached sprites without unloading them.
    virtual void ClearAssetCache() = 0;

    // Loads an atlas, which then serves all requests for its name. Of two atlases with the same name, the first one is
    // used.
    virtual void LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                            Delegate<void(SpriteAtlas *)> onComplete = {}) = 0;
    virtual void RegisterSpriteAtlas(SpriteAtlas &atlas) = 0;
};

}
