#pragma once

#include "Game/Events/TaskFields.h"
#include "Game/Store/PurchaseNote.h"

#include "Engine/Rewards/RewardSource.h"
#include "Engine/Store/IPurchaseService.h"

#include <memory>
#include <optional>
#include <string>

namespace Norvex {
class IPurchasableItem;
}

// What is bought, and where in the game.
namespace Tarrowby {

// A purchase from the catalogue, and the source of the rewards that it grants. Popups and rows that sell something
// implement it.
class IPurchaseContextWithItem : public Norvex::IPurchaseContext, public Norvex::IRewardSource {
public:
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::PURCHASE); }

    // What is bought: a copy, which the purchase service puts here. May be null.
    const std::shared_ptr<Norvex::IPurchasableItem> &Item() const { return item; }
    // Sets what is bought. Contexts that sell it on other terms override this, and change newItem, which is a copy of
    // the catalogue's item.
    virtual void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) { item = std::move(newItem); }

    // The note that is stored with the purchase, for a payment that arrives when this context is gone.
    virtual PurchaseNote Note() const { return {.title = DisplayName().value_or("")}; }

    // Whether the player gets the rewards without their popup.
    bool HideRewardFlow = false;

protected:
    std::shared_ptr<Norvex::IPurchasableItem> item;
};

class IWendalPurchaseContextWithItem : public IPurchaseContextWithItem, public IPlacementID {};

// --- Further interfaces of some contexts ---

// Gives the source another id for analytics.
class IAlternateSourceID {
public:
    virtual ~IAlternateSourceID() = default;
    virtual std::string AlternateID() const = 0;
};

// A source that adds data of its own to what analytics are told of its rewards.
class IDataRewardSource {
public:
    virtual ~IDataRewardSource() = default;
    virtual std::map<std::string, std::string> Data() const = 0;
};

// A purchase context that gives its row in the store a title, by the key of the text.
class IStoreTitledPurchaseContext {
public:
    virtual ~IStoreTitledPurchaseContext() = default;
    virtual std::string StoreTitleKey() const = 0;
};

class IMultiplePurchaseContext {
public:
    virtual ~IMultiplePurchaseContext() = default;
    virtual int32_t AmountToPurchase() const = 0;
    virtual void SetAmountToPurchase(int32_t value) = 0;
};

}
