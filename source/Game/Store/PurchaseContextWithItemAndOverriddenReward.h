#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

// A purchase whose sale replaces the item's rewards. The catalogue's own item stays as it is.
class PurchaseContextWithItemAndOverriddenReward : public StoredPurchaseContext, public IPurchaseSourceId {
public:
    std::optional<std::string> SourceId() const override { return sourceId; }
    // Keeps a copy of the item, with Rewards in place of its own rewards; so fill Rewards first. An item that isn't
    // sold for real money is kept unchanged.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;

    // The rewards in place of the item's own; empty to keep those.
    Norvex::RewardModels Rewards;
    std::optional<std::string> sourceId;
};

}
