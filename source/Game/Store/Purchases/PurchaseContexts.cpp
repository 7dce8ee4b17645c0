#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"

namespace Tarrowby {

AdHocPurchaseContextWithItem::AdHocPurchaseContextWithItem(std::shared_ptr<Norvex::IPurchasableItem> newItem,
                                                           std::string newId, std::string newDisplayName,
                                                           Delegate<void(bool success)> newOnComplete) {
    productId = newItem ? newItem->ProductId : "";
    id = std::move(newId);
    displayName = std::move(newDisplayName);
    onComplete = std::move(newOnComplete);
    item = std::move(newItem);
}

void PurchaseContextWithItemAndOverriddenReward::SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) {
    const auto *hard = dynamic_cast<const HardStoreItem *>(newItem.get());
    if (!hard || Rewards.empty())
        return StoredPurchaseContext::SetItem(std::move(newItem));
    const std::shared_ptr<HardStoreItem> own = hard->Clone();
    own->Rewards = Rewards;
    StoredPurchaseContext::SetItem(own);
}

}
