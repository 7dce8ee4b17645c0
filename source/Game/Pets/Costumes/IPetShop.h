#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Tarrowby {

class IPetShop {
public:
    virtual ~IPetShop() = default;
    // The collection that a wearable belongs to. May be empty.
    virtual std::string CollectionOf(std::string_view wearableId) const = 0;
    // Shows the new wearables, and then the wardrobe where they are tried on.
    virtual void ShowNewWearables(Norvex::IRewardSource &source, const std::string &collectionId) = 0;

    // Grants what was bought for money. Wearables are granted with a reward source of their own, because they are shown
    // apart from the rest.
    virtual void GrantPurchase(const Norvex::RewardModels &rewards, Norvex::IRewardSource &source) = 0;
    // Shows the bought wearables that have not been shown yet, if any.
    virtual void ShowPurchasedWearables() = 0;
    virtual void ForgetPurchasedWearables() = 0;
};

}
