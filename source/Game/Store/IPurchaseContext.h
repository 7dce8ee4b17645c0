#pragma once

#include "Engine/Rewards/RewardSource.h"

#include <memory>
#include <string>

namespace Tarrowby {

class IPurchasableItem;

// A purchase, as the source of what it grants.
class IPurchaseContext {
public:
    virtual ~IPurchaseContext() = default;
    virtual std::string ProductId() const = 0;
    // Whether it went through.
    virtual void OnComplete(bool) {}
};

// A purchase from the catalogue. A popup that sells something is one itself.
class IPurchaseContextWithItem : public IPurchaseContext, public Norvex::IRewardSource {
public:
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::PURCHASE); }

    // The purchase service puts its own copy here.
    std::shared_ptr<IPurchasableItem> Item;
    // The player gets the rewards without their popup.
    bool HideRewardFlow = false;
};

// Where something was bought, as analytics call the place.
class IPlacementID {
public:
    virtual ~IPlacementID() = default;
    virtual std::string PlacementID() const = 0;
};

class IWendalPurchaseContextWithItem : public IPurchaseContextWithItem, public IPlacementID {};

}
