#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

// A purchase that has been paid, and not yet fulfilled to its end.
struct PendingStoreItem {
    // In the form in which the store front writes its items.
    Dictionary StoreItem = nullptr;
    // The store's receipt, once the purchase is consumed.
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
    virtual void Add(std::string_view sku, const Dictionary &storeItem) = 0;
    virtual void Add(std::string_view sku, const Dictionary &storeItem, const Dictionary &webBlob) = 0;
    virtual void Consume(std::string_view sku, const std::string &receiptID) = 0;
    virtual void Remove(std::string_view sku) = 0;
};

}
