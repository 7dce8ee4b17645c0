#pragma once

#include "Game/Store/IPurchaseContext.h"

#include "Engine/Store/StoreItem.h"

namespace Tarrowby {

class HardStoreItem;
class SoftStoreItem;

// Where every purchase begins: put an IPurchaseContextWithItem into Purchase(). It ends with one OnComplete, and:
//
// - for money: HardPurchaseStarted at once. Then HardPurchaseFinished when the rewards have been shown, or one of the
//   store front's failures, or HardPurchaseFailure.
// - for coins: SoftPurchaseSuccess at once. A player who is short gets an InsufficientFundsEvent first.
class IPurchaseService : public virtual Norvex::IPurchaseService {
public:
    // What the store front has been paid for. False where no handler takes the context: then nothing is granted.
    virtual bool GrantRewards(IPurchaseContextWithItem &context) = 0;
};

// The designers' files of handlers derive from this. Their order is their priority.
class IPurchaseHandler : public Norvex::TypedScriptablePurchaseHandler<IPurchaseContextWithItem> {
public:
    using TypedScriptablePurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context) override { return IsAvailable(context, true); }
    // Also puts the item into the context, if asked to.
    virtual bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) = 0;
    virtual void GrantRewards(IPurchaseContextWithItem &context) = 0;
};

// The catalogue. Items for money and for coins have product ids; as a StoreItem, something is found by the SKU that it
// has in the device's store.
class IStoreItemProvider : public Norvex::IStoreItemProvider {
public:
    using Norvex::IStoreItemProvider::TryGetItem;
    using Norvex::IStoreItemProvider::TryGetItems;

    // Only a clone may be changed. One for money holds also what the player gets on top of it at the moment, such as
    // free unlimited lives.
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone = false) const = 0;
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone = false) const = 0;
    // False when there are none.
    virtual bool TryGetItems(std::vector<std::shared_ptr<HardStoreItem>> &items) const = 0;
    // The generic product with this price in dollars, to the cent. None where there is none.
    virtual std::shared_ptr<HardStoreItem> TryGetGenericHardPurchasableItemForPrice(float price) const = 0;
};

// What screens show of an item for money: with what the player would get on top of it.
struct HardPurchasableItemUiAccessor {
    // False for an empty id, and one that nobody knows.
    static bool TryGetHardPurchasableItem(std::string_view productId, std::shared_ptr<HardStoreItem> &item);
    // As it is at this moment, in local time.
    static bool TryGetHardPurchasableItemAtTime(std::string_view productId, const DateTime &time,
                                                std::shared_ptr<HardStoreItem> &item);
};

}
