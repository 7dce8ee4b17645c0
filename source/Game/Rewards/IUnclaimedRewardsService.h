#pragma once

#include <cstddef>

namespace Tarrowby {

// Rewards that were granted but never shown.
class IUnclaimedRewardsService {
public:
    virtual ~IUnclaimedRewardsService() = default;
    virtual size_t RewardCount() const = 0;
};

}
