#pragma once

#include <cstdint>

namespace Tarrowby {

// The configuration of a popup that can tell of a box which lies off the island.
class IOffIslandIndicator {
public:
    virtual ~IOffIslandIndicator() = default;
    virtual void SetIndex(int32_t index) = 0;
    virtual void SetIsNextIsland(bool is) = 0;
};

}
