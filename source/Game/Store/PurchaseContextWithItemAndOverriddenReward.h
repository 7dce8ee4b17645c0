#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

// The purchase in a sale that chooses the rewards of its product itself. The catalogue's own item stays as it is.
class PurchaseContextWithItemAndOverriddenReward : public StoredPurchaseContext, public IPurchaseSourceId {
public:
    std::optional<std::string> SourceId() const override { return sourceId; }
    // Sets a copy of the item for money, with Rewards in place of its own rewards. So fill Rewards first.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    // The rewards in place of the item's own; empty to keep those.
    Norvex::RewardModels Rewards;
    std::optional<std::string> sourceId;
};

}
