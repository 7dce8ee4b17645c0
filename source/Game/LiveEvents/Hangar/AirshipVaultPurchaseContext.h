#pragma once

#include "Game/LiveEvents/Hangar/IAirshipVaultPurchase.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

// The purchase of the airship that the vault sells. The vault sets the price.
class AirshipVaultPurchaseContext final : public StoredPurchaseContext, public IAirshipVaultPurchase {
public:
    AirshipVaultPurchaseContext() { placementID = "airship"; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    std::string AirshipKey;
    int32_t CostInCoins = 0;
};

}
