/*
 * Sets the price of the item that buys more time, and names the purchase after the hunt and its
 * current task.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2PurchaseContext.h"

#include "Game/Configuration/Constants/ProductIds.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"

#include "Foundation/Format.h"

namespace Tarrowby {

void TreasureHuntV2PurchaseContext::SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) {
    IWendalPurchaseContextWithItem::SetItem(std::move(newItem));
    // Cost is copied here once, so it must be set before SetItem. Items of another type keep their
    // own price.
    if (auto *soft = dynamic_cast<SoftStoreItem *>(item.get()))
        soft->Cost = Cost;
}

std::optional<std::string> TreasureHuntV2PurchaseContext::Id() const {
    // Task 2 of event "abc" gives "abc_2".
    return Model ? std::optional(Format("{0}_{1}", Model->AnalyticsEventId(), Model->TaskIndex())) : std::nullopt;
}

std::string TreasureHuntV2PurchaseContext::ProductId() const {
    return std::string(WendalStore::WendalSku::TREASURE_HUNT_V2_STREAK_REPAIR_ITEM);
}

}
