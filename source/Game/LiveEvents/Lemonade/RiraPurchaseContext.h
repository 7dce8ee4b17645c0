#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

#include "Foundation/Format.h"

namespace Tarrowby {

// Of a drink, or of all of them: what it grants is shown when the popup's animation is over.
class RiraPurchaseContext final : public PurchaseContextWithItemAndOverriddenReward {
public:
    // Drinks may share a product of the store: the id of the bundle tells them apart.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override {
        PurchaseContextWithItemAndOverriddenReward::SetItem(std::move(newItem));
        if (const auto own = std::dynamic_pointer_cast<HardStoreItem>(Item()); own && !Rewards.empty())
            own->BundleID = Format("{0}_{1}", id, own->storekitSku);
    }
};

}
