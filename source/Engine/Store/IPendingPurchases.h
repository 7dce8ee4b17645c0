#pragma once

#include "Engine/Store/StoreItem.h"
#include "Foundation/Signal.h"

#include <optional>

namespace Norvex {

// A purchase that was begun, until the device's store has closed it.
struct PendingStoreItem {
    // As it was shown. None for a purchase that the catalogue did not know.
    std::shared_ptr<Norvex::StoreItem> StoreItem;
    // The transaction that was to be consumed, once its rewards were granted.
    std::optional<std::string> MobileReceiptID;
    // What a web store has attached.
    Dictionary WebBlob = nullptr;
};

// By SKU. They outlive a restart, so that a purchase is neither lost nor granted twice.
class IPendingPurchases {
public:
    virtual ~IPendingPurchases() = default;

    // Copies: changing them changes nothing.
    virtual std::optional<PendingStoreItem> Get(std::string_view sku) const = 0;
    virtual std::vector<PendingStoreItem> Items() const = 0;
    virtual bool Contains(std::string_view sku) const = 0;
    virtual bool HasConsumed(std::string_view sku) const = 0;

    // An SKU that is pending and not consumed is refused.
    virtual void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) = 0;
    virtual void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem, const Dictionary &webBlob) = 0;
    virtual void Consume(std::string_view sku, const std::string &receiptID) = 0;
    virtual void Remove(std::string_view sku) = 0;
    // Calls back once it is known whether the player has begun one with another device, whose store may be the same.
    virtual void WhenKnown(std::string_view, const Action &callback) { callback(); }
    // Has them on the disk before it returns. Whether that succeeded.
    virtual bool Write() = 0;
};

}
