#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

// The purchase in a sale that chooses the rewards of its product itself. The catalogue's own item stays as it is.
class PurchaseContextWithItemAndOverriddenReward : public StoredPurchaseContext, public IPurchaseSourceId {
public:
    std::optional<std::string> SourceId() const override { return sourceId; }
    // Takes a copy of an item for money, with Rewards in place of its own: set them first.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    // Replace the item's own rewards, unless this is empty.
    Norvex::RewardModels Rewards;
    std::optional<std::string> sourceId;
};

}
