#pragma once

#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"

namespace Tarrowby {

// A happy hour with everything on sale, until isActive is set to false.
struct FakeHappyHour final : IHappyHourHelper {
    bool IsHappyHourActive() const override { return isActive; }
    const std::vector<std::string> &SaleProductIds() const override { return products; }
    bool IsBoosterItemOnSale(std::string_view) const override { return isActive; }
    bool DoesPurchasableContainHappyHourItems(const IPurchasableItem &) const override { return isActive; }

    const std::vector<std::string> products;
    bool isActive = true;
};

}
