#pragma once

#include <cstdint>

namespace Tarrowby {

class ILevelButtonPrizeShopTicket {
public:
    virtual ~ILevelButtonPrizeShopTicket() = default;
    // Whenever the button shows another level, or that in another state.
    virtual void Initialize(int32_t levelNumber) = 0;
};

}
