#pragma once

#include <cstdint>

namespace Tarrowby {

class IIslandTransitions {
public:
    virtual ~IIslandTransitions() = default;
    // Has the map fly to the world of this WorldType.
    virtual void TransitionToIsland(int32_t worldType) = 0;
    // Has the map fly to newWorldType as if it came from previousWorldType.
    virtual void TransitionFromIslandToIsland(int32_t previousWorldType, int32_t newWorldType) = 0;
};

}
