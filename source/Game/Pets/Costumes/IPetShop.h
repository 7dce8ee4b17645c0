#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Tarrowby {

class IPetShop {
public:
    virtual ~IPetShop() = default;
    // The collection that a wearable belongs to. May be empty.
    virtual std::string CollectionOf(std::string_view wearableId) const = 0;
    // Shows the new wearables, and then the room where they are tried on.
    virtual void ShowNewWearables(Norvex::IRewardSource &source, const std::string &collectionId) = 0;
};

}
