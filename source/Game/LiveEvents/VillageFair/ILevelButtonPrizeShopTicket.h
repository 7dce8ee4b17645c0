#pragma once

#include <cstdint>

namespace Tarrowby {

class ILevelButtonPrizeShopTicket {
public:
    virtual ~ILevelButtonPrizeShopTicket() = default;
    // Called whenever the button shows another level, or its level in another state.
    virtual void Initialize(int32_t levelNumber) = 0;
};

}
