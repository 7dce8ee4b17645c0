#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {
class IPurchasableItem;
}

namespace Tarrowby {

// The happy hour: a short sale of boosters, for which the store has separate products.
class IHappyHourHelper {
public:
    virtual ~IHappyHourHelper() = default;
    virtual bool IsHappyHourActive() const = 0;
    // The products that are sold during the happy hour.
    virtual const std::vector<std::string> &SaleProductIds() const = 0;
    virtual bool IsBoosterItemOnSale(std::string_view itemName) const = 0;
    // Whether the purchasable gives something that is on sale now.
    virtual bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &purchasable) const = 0;

    Signal<IHappyHourHelper> HappyHourEnded;
    // True once the player has bought boosters of the happy hour. Must be reset by whoever wants to know of the next
    // purchase.
    bool PurchasedHHBoostersThisSession = false;

protected:
    void RaiseHappyHourEnded() { HappyHourEnded.Raise(); }
};

}
