#pragma once

#include "Game/Store/IPurchaseContext.h"

#include "Engine/Store/StoreItem.h"

namespace Tarrowby {

class HardStoreItem;
class SoftStoreItem;

// Where every purchase begins: put an IPurchaseContextWithItem into Purchase(). Its OnComplete is called once, at the
// end, but not if the player lacks coins. These events are sent:
//
// - for money: HardPurchaseStarted at once. Then HardPurchaseFinished when the rewards have been shown, or
// HardPurchaseFailure, or one of the store front's failures.
// - for coins: SoftPurchaseSuccess or InsufficientFundsEvent, at once.
class IPurchaseService : public virtual Norvex::IPurchaseService {
public:
    // Grants what the store front has been paid for. False if no handler takes the context: then nothing is granted.
    virtual bool GrantRewards(IPurchaseContextWithItem &context) = 0;
};

// The base of the purchase handlers that designers list. The first one in their list that is available makes the
// purchase.
class IPurchaseHandler : public Norvex::TypedScriptablePurchaseHandler<IPurchaseContextWithItem> {
public:
    using TypedScriptablePurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context) override { return IsAvailable(context, true); }
    // Whether this handler can make the purchase. With setItem, also puts the item into the context.
    virtual bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) = 0;
    virtual void GrantRewards(IPurchaseContextWithItem &context) = 0;
};

// The catalogue of items for money (HardStoreItem) and for coins (SoftStoreItem). TryGetItem takes the product id; only
// its overload for StoreItem takes the SKU in the device's store.
class IStoreItemProvider : public Norvex::IStoreItemProvider {
public:
    using Norvex::IStoreItemProvider::TryGetItem;
    using Norvex::IStoreItemProvider::TryGetItems;

    // The item may be changed only if it is a clone. A clone of an item for money also holds the extras that the player
    // would get at the moment, such as free unlimited lives.
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone = false) const = 0;
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone = false) const = 0;
    // False when there are none.
    virtual bool TryGetItems(std::vector<std::shared_ptr<HardStoreItem>> &items) const = 0;
    // The generic product with this price in dollars, to the cent; null if there is none.
    virtual std::shared_ptr<HardStoreItem> TryGetGenericHardPurchasableItemForPrice(float price) const = 0;
};

// Finds a store item that costs money, as screens show it: with the extras that the player would get at the moment.
struct HardPurchasableItemUiAccessor {
    // False for an empty or unknown id.
    static bool TryGetHardPurchasableItem(std::string_view productId, std::shared_ptr<HardStoreItem> &item);
    // The item as it is at the given local time.
    static bool TryGetHardPurchasableItemAtTime(std::string_view productId, const DateTime &time,
                                                std::shared_ptr<HardStoreItem> &item);
};

}
