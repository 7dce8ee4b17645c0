#pragma once

#include <cstdint>

namespace Tarrowby {

class IIslandTransitions {
public:
    virtual ~IIslandTransitions() = default;
    // The map flies to the world of that WorldType.
    virtual void TransitionToIsland(int32_t worldType) = 0;
    // As if it came from there.
    virtual void TransitionFromIslandToIsland(int32_t previousWorldType, int32_t newWorldType) = 0;
};

}
