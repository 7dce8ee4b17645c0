#pragma once

#include "Foundation/Signal.h"

#include <cstdint>
#include <string_view>

namespace Norvex {
class IPurchasableItem;
}

namespace Tarrowby {

// A short sale of boosters.
class IHappyHourHelper {
public:
    virtual ~IHappyHourHelper() = default;
    virtual bool IsHappyHourActive() const { return false; }
    virtual bool IsBoosterItemOnSale(std::string_view itemName) const = 0;
    // In coins, for a pack of so many; -1 where there is none.
    virtual int32_t GetItemSalePrice(std::string_view itemName, int32_t quantity) const { return -1; }
    // Whether an item of the catalogue belongs to the sale, and whether one holds something that does.
    virtual bool IsSaleProduct(std::string_view productId) const { return false; }
    virtual bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &item) const { return false; }

    Signal<IHappyHourHelper> HappyHourEnded;

protected:
    void RaiseHappyHourEnded() { HappyHourEnded.Raise(); }
};

}
