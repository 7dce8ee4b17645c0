#pragma once

#include <optional>
#include <string>

namespace Tarrowby {

// Something that the store sells for money.
class IHardPurchasableItem {
public:
    virtual ~IHardPurchasableItem() = default;
    virtual std::string StorekitSku() const = 0;
    // In dollars.
    virtual float Price() const = 0;
};

// A purchase context that knows where in the game the purchase was begun.
class IPurchaseSourceId {
public:
    virtual ~IPurchaseSourceId() = default;
    virtual std::optional<std::string> SourceId() const = 0;
};

}
