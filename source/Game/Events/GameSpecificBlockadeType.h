#pragma once

#include <cstdint>

namespace Tarrowby {

// The game's own kinds of blockades, as bits beside those of the engine's BlockadeType.
enum class GameSpecificBlockadeType : int32_t {
    StoreProductInput = 1024,
    WelcomePopupInput = 2048,
    DailySpinnerInput = 4096,
    BannerInput = 8192,
    BingoReveal = 16384,
    UserInitialized = 32768,
};

}
