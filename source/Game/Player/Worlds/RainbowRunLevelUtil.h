#pragma once

#include "Engine/Services/Services.h"

namespace Tarrowby {

class IIslandManager;

struct RainbowRunLevelUtil {
    static Norvex::ServiceRef<IIslandManager> IslandManager() { return {}; }
    // Every run counts as the first level of the map.
    static constexpr int32_t GetRealLevelId(int32_t rainbowRunLevelId) { return 1; }
};

}
