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

// The picture of a block or modifier, for goals and badges outside the board. What the board's definition doesn't have
// is loaded as the sprite "type_variant".
struct BlockSpriteUtility {
    // With none where there is no picture.
    using Callback = Delegate<void(Hostside::Sprite *sprite)>;

    static void GetSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition, std::string_view type,
                                 std::string_view variant, Callback callback, int32_t viewIndex = 0);
    // In the season's look, where the block has one.
    static void GetThemedSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition, std::string_view type,
                                       std::string_view variant, Callback callback, int32_t viewIndex = 0);
};

}
