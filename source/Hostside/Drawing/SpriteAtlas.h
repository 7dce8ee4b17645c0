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
    // By the sprite's own name: "leaf". None where there is no such one.
    Sprite *GetSprite(std::string_view name) const;
    const std::vector<Ref<Sprite>> &Sprites() const { return sprites; }

    static void Describe(TypeDescription<SpriteAtlas> type);

private:
    std::vector<Ref<Sprite>> sprites;
};

// Brings those who need an atlas by its name together with those who can load it.
class SpriteAtlasManager : public Target {
public:
    static SpriteAtlasManager &Current();

    // Whoever can load the atlas hands it to the callback, now or later.
    Signal<SpriteAtlasManager, const std::string &, Delegate<void(SpriteAtlas *)>> AtlasRequested;
    // It has arrived.
    Signal<SpriteAtlasManager, SpriteAtlas *> AtlasRegistered;

    void Request(const std::string &name);

private:
    void Register(SpriteAtlas *atlas) { AtlasRegistered.Raise(atlas); }
};

}

using namespace Hostside;
