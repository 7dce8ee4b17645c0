#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {
class IPurchasableItem;
}

namespace Tarrowby {

// The happy hour: a short sale of boosters, which are then sold as other products.
class IHappyHourHelper {
public:
    virtual ~IHappyHourHelper() = default;
    virtual bool IsHappyHourActive() const = 0;
    // The products that are sold meanwhile.
    virtual const std::vector<std::string> &SaleProductIds() const = 0;
    virtual bool IsBoosterItemOnSale(std::string_view itemName) const = 0;
    // It gives something that is on sale now.
    virtual bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &purchasable) const = 0;

    Signal<IHappyHourHelper> HappyHourEnded;
    // Whoever wants to know of the next one sets it back.
    bool PurchasedHHBoostersThisSession = false;

protected:
    void RaiseHappyHourEnded() { HappyHourEnded.Raise(); }
};

}
