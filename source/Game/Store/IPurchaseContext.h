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

// What a purchase in the game can say of itself.
namespace Tarrowby {

// A purchase from the catalogue, as the source of what it grants. A popup or a row that sells something is one itself.
class IPurchaseContextWithItem : public Norvex::IPurchaseContext, public Norvex::IRewardSource {
public:
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::PURCHASE); }

    // What is bought: a copy, which the purchase service puts here. May be none.
    const std::shared_ptr<Norvex::IPurchasableItem> &Item() const { return item; }
    // A context that sells on terms of its own changes the copy.
    virtual void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) { item = std::move(newItem); }

    // For a payment that arrives when this has gone.
    virtual PurchaseNote Note() const { return {.title = DisplayName().value_or("")}; }

    // The player gets the rewards without their popup.
    bool HideRewardFlow = false;

protected:
    std::shared_ptr<Norvex::IPurchasableItem> item;
};

class IWendalPurchaseContextWithItem : public IPurchaseContextWithItem, public IPlacementID {};

// --- More that only some of them know ---

// What analytics call the source, in place of its id.
class IAlternateSourceID {
public:
    virtual ~IAlternateSourceID() = default;
    virtual std::string AlternateID() const = 0;
};

// What analytics are told of a reward from this source, besides the reward itself.
class IDataRewardSource {
public:
    virtual ~IDataRewardSource() = default;
    virtual std::map<std::string, std::string> Data() const = 0;
};

// The title of the store's row, as a key.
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
