#pragma once

#include <string>

namespace Tarrowby {

// A component that stays bright while a booster is armed.
class IActiveBoosterOverlaySortingLayerTarget {
public:
    virtual ~IActiveBoosterOverlaySortingLayerTarget() = default;
    // An empty name stands for the original layer.
    virtual void SetSortingLayerName(const std::string &name) = 0;
    virtual std::string OriginalSortingLayer() const = 0;
};

}
