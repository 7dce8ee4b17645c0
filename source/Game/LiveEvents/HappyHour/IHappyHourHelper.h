#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// A short sale of boosters.
class IHappyHourHelper {
public:
    virtual ~IHappyHourHelper() = default;
    virtual bool IsBoosterItemOnSale(std::string_view itemName) const = 0;

    Signal<IHappyHourHelper> HappyHourEnded;

protected:
    void RaiseHappyHourEnded() { HappyHourEnded.Raise(); }
};

}
