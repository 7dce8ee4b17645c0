#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Drawing/SpriteAtlas.h"

namespace Tarrowby {

// Finds sprites by the keys that the configuration names them with.
class ISpriteService {
public:
    virtual ~ISpriteService() = default;

    // Its sprites can be found from then on.
    virtual void RegisterSpriteAtlas(SpriteAtlas &atlas) = 0;
    virtual void LoadAndRegisterSpriteAtlas(const WeakReference &reference,
                                            Delegate<void(SpriteAtlas *)> onComplete = {}) = 0;

    virtual bool ContainsKey(const std::string &key) const = 0;
    // Empty for an unknown key.
    virtual WeakReference GetSpriteReference(const std::string &key) const = 0;
    // None for an unknown key.
    virtual std::shared_ptr<Norvex::Future<Ref<Sprite>>> TryLoadSprite(const std::string &key, bool cache) = 0;
};

}
