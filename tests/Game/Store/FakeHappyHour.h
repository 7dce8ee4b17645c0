#pragma once

#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"

namespace Tarrowby {

// Everything is on sale until it ends.
struct FakeHappyHour final : IHappyHourHelper {
    bool IsHappyHourActive() const override { return isActive; }
    const std::vector<std::string> &SaleProductIds() const override { return products; }
    bool IsBoosterItemOnSale(std::string_view) const override { return isActive; }
    bool DoesPurchasableContainHappyHourItems(const IPurchasableItem &) const override { return isActive; }

    const std::vector<std::string> products;
    bool isActive = true;
};

}
