#pragma once

#include "Engine/Store/StoreItem.h"
#include "Foundation/Signal.h"

#include <optional>

namespace Norvex {

// A purchase that was begun, and that the device's store has not closed yet.
struct PendingStoreItem {
    // The item as it was shown to the player. Null for a purchase that the catalogue did not know.
    std::shared_ptr<Norvex::StoreItem> StoreItem;
    // The id of the transaction, set once its rewards are granted.
    std::optional<std::string> MobileReceiptID;
    // Additional data of a web store.
    Dictionary WebBlob = nullptr;
};

// The pending purchases by SKU. They are stored, so that a restart neither loses a purchase nor grants it twice.
class IPendingPurchases {
public:
    virtual ~IPendingPurchases() = default;

    // These functions return copies: changing them has no effect.
    virtual std::optional<PendingStoreItem> Get(std::string_view sku) const = 0;
    virtual std::vector<PendingStoreItem> Items() const = 0;
    virtual bool Contains(std::string_view sku) const = 0;
    virtual bool HasConsumed(std::string_view sku) const = 0;

    // Ignored if the SKU is pending and not consumed yet.
    virtual void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) = 0;
    virtual void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem, const Dictionary &webBlob) = 0;
    virtual void Consume(std::string_view sku, const std::string &receiptID) = 0;
    virtual void Remove(std::string_view sku) = 0;
    // Calls back once it is known whether the player has also begun a purchase of this SKU on another device with the
    // same store.
    virtual void WhenKnown(std::string_view, const Action &callback) { callback(); }
    // Writes the purchases to the disk before it returns. Returns whether that succeeded.
    virtual bool Write() = 0;
};

}
