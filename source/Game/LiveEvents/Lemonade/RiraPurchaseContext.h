#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

#include "Foundation/Format.h"

namespace Tarrowby {

// The purchase of one drink, or of all. What it grants is shown when the popup's animation is over.
class RiraPurchaseContext final : public PurchaseContextWithItemAndOverriddenReward {
public:
    // Also gives the item a BundleID of its own, since several drinks may share a store product.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override {
        PurchaseContextWithItemAndOverriddenReward::SetItem(std::move(newItem));
        if (const auto own = std::dynamic_pointer_cast<HardStoreItem>(Item()); own && !Rewards.empty())
            own->BundleID = Format("{0}_{1}", id, own->storekitSku);
    }
};

}
