#pragma once

#include <cstdint>

namespace Tarrowby {

// The part of a popup's configuration that says which reward box it is about, and whether that is on the next island.
class IOffIslandIndicator {
public:
    virtual ~IOffIslandIndicator() = default;
    virtual void SetIndex(int32_t index) = 0;
    virtual void SetIsNextIsland(bool is) = 0;
};

}
