#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// The purchase of a prize, at the shop's own price.
class PrizeShopPurchaseContext final : public StoredPurchaseContext {
public:
    PrizeShopPurchaseContext() { placementID = "prize_shop"; }
    std::optional<std::string> Id() const override { return Slot; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    int32_t Cost = 0;
    // What the prize brings. If empty, the item's own rewards are paid.
    Norvex::RewardModels Rewards;
    std::string Slot;
};

}
