#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Hostside {
class Sprite;
}
namespace MatchGame {
class BoardDefinition;
}

namespace Tarrowby {

// Finds the sprite of a block or modifier, for goals and badges outside the board. If the board's definition doesn't
// have it, the sprite "type_variant" is loaded.
struct BlockSpriteUtility {
    // Called with null if there is no sprite.
    using Callback = Delegate<void(Hostside::Sprite *sprite)>;

    static void GetSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition, std::string_view type,
                                 std::string_view variant, Callback callback, int32_t viewIndex = 0);
    // Finds the block's seasonal sprite, or else its usual one.
    static void GetThemedSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition, std::string_view type,
                                       std::string_view variant, Callback callback, int32_t viewIndex = 0);
};

}
