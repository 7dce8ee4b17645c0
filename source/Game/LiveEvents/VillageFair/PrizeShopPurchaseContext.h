#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// A prize at its own price.
class PrizeShopPurchaseContext final : public StoredPurchaseContext {
public:
    PrizeShopPurchaseContext() { placementID = "prize_shop"; }
    std::optional<std::string> Id() const override { return Slot; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    int32_t Cost = 0;
    // In place of the item's own, unless there are none.
    Norvex::RewardModels Rewards;
    std::string Slot;
};

}
