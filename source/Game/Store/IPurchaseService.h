#pragma once

#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

class HardStoreItem;
class SoftStoreItem;

// Where every purchase begins.
class IPurchaseService {
public:
    virtual ~IPurchaseService() = default;
    // Takes the price, grants the rewards and tells the context. A player who is short gets an InsufficientFundsEvent
    // instead, and the context hears nothing.
    virtual void Purchase(IPurchaseContextWithItem &context) = 0;
};

// What is for sale, by product id.
class IStoreItemProvider {
public:
    virtual ~IStoreItemProvider() = default;
    // A clone may be changed.
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item, bool clone = false) const = 0;
    virtual bool TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item, bool clone = false) const = 0;
};

}
