#pragma once

#include <cstdint>

namespace Tarrowby {

class IVideoAdsSettings {
public:
    virtual ~IVideoAdsSettings() = default;
    // After so many days without a purchase adverts treat a payer as lapsed; below 1, as the store does.
    virtual int32_t LapsedPayerDays() const = 0;
};

}
