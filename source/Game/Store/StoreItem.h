#pragma once

#include "Game/Configuration/Economy/StoreItems.h"

namespace Tarrowby {

// Something for money, as it was when the player bought it.
class StoreItem final {
public:
    StoreItem() = default;
    explicit StoreItem(const HardStoreItem &item)
        : productId(item.ProductId), sku(item.storekitSku), productType(item.productType), bundleID(item.BundleID),
          rewards(item.Rewards) {}

    // In the game's catalogue, and in the device's store.
    std::string productId;
    std::string sku;
    StorekitProductType productType = StorekitProductType::Consumable;
    std::string bundleID;
    Norvex::RewardModels rewards;
};

}
