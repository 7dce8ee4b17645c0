#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tarrowby {

// What the player has bought for money.
class IPurchaseHistory {
public:
    virtual ~IPurchaseHistory() = default;

    // In Unix seconds; 0 for never.
    virtual int64_t LastPurchaseAt() const = 0;
    // Over no more than so many of the latest purchases.
    virtual float CalculateAveragePurchasePriceUsd(const std::vector<std::string> &excludedSKUs,
                                                   const std::vector<std::string> &excludedSources,
                                                   int32_t historyLimit) const = 0;
};

}
