#pragma once

#include <cstdint>

namespace Norvex {

// The kinds of flows that can be blocked, as bits.
enum class BlockadeType : int32_t {
    All = -1,
    None = 0,
    Popups = 1,
    SceneChange = 2,
    Input = 4,
    Loading = 8,
    LowPerformance = 16,
    Placements = 64,
    AppInitialized = 128,
    FirstSessionFTUE = 256,
};

}
