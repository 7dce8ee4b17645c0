#pragma once

#include <cstdint>

namespace Tarrowby {

// The ids of popups and root canvases, as content and configurations name them.
struct CanvasViewType {
    enum Id : int32_t {
        WIN_LEVEL = 103,
        LOSE_LEVEL = 104,
        PRE_LEVEL = 106,
        BASIC_MESSAGE = 117,
        QUIT_LEVEL_V2 = 141,
        LEVEL_CANVAS = 201,
    };
};

// Those of the shows over the whole screen.
struct WendalCanvasEffectType {
    enum Id : int32_t {
        RULO_CELEBRATION = 1,
        PLUS_FIVE_MOVES_BOOSTER = 2,
        NO_MATCHES = 5,
        PLUS_TEN_MOVES_BOOSTER = 10,
        PLUS_ONE_MOVE_BOOSTER = 51,
        PLUS_TWO_MOVES_BOOSTER = 52,
        PLUS_THREE_MOVES_BOOSTER = 53,
        PLUS_FOUR_MOVES_BOOSTER = 54,
    };
};

}
