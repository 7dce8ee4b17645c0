#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"

#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// Sprites that belong together, such as those of a season's theme:
//
//     { "type": "SpriteAtlas", "sprites": ["themes/autumn/badge", "themes/autumn/leaf"] }
class SpriteAtlas final : public DataAsset {
public:
    // Finds a sprite by its own name, such as "leaf". Null if there is none.
    Sprite *GetSprite(std::string_view name) const;
    const std::vector<Ref<Sprite>> &Sprites() const { return sprites; }

    static void Describe(TypeDescription<SpriteAtlas> type);

private:
    std::vector<Ref<Sprite>> sprites;
};

// Passes requests for atlases on to code that can load them.
class SpriteAtlasManager : public Target {
public:
    static SpriteAtlasManager &Current();

    // Raised with the name of the atlas. A handler that can load it passes it to the callback, now or later.
    Signal<SpriteAtlasManager, const std::string &, Delegate<void(SpriteAtlas *)>> AtlasRequested;
    // Raised with each requested atlas once it is loaded.
    Signal<SpriteAtlasManager, SpriteAtlas *> AtlasRegistered;

    void Request(const std::string &name);

private:
    void Register(SpriteAtlas *atlas) { AtlasRegistered.Raise(atlas); }
};

}

using namespace Hostside;
