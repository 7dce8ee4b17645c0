#pragma once

#include "Game/Store/IHardPurchasableItem.h"
#include "Game/Store/IPurchaseContext.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

// The purchase in a sale that chooses the rewards of its product itself.
class PurchaseContextWithItemAndOverriddenReward final : public IWendalPurchaseContextWithItem,
                                                         public IPurchaseSourceId {
public:
    std::string ProductId() const override { return productId; }
    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string PlacementID() const override { return placementID; }
    std::optional<std::string> SourceId() const override { return sourceId; }
    void OnComplete(bool success) override { onComplete(success); }

    std::string productId;
    std::optional<std::string> id;
    std::optional<std::string> displayName;
    std::string placementID;
    std::optional<std::string> sourceId;
    // In place of the item's own, unless there are none.
    Norvex::RewardModels Rewards;
    Delegate<void(bool success)> onComplete;
};

}
