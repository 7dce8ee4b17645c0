#pragma once

#include <cstdint>

namespace Tarrowby {

// The configuration of a popup about a reward box, which may be on the next island.
class IOffIslandIndicator {
public:
    virtual ~IOffIslandIndicator() = default;
    virtual void SetIndex(int32_t index) = 0;
    virtual void SetIsNextIsland(bool is) = 0;
};

}
