#pragma once

#include <cstdint>

namespace Tarrowby {

class IVideoAdsSettings {
public:
    virtual ~IVideoAdsSettings() = default;
    // Days without a purchase after which adverts treat a payer as lapsed; below 1, the store's rule counts.
    virtual int32_t LapsedPayerDays() const = 0;
};

}
