#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tarrowby {

// Offers further moves to a player who has run out of them.
class IDesperateBuyManager {
public:
    struct RewardsGranted {
        int32_t BonusMovesTotal = 0;
        // The parts that they consist of.
        std::vector<int32_t> BonusMoveCounts;
    };

    virtual ~IDesperateBuyManager() = default;
    virtual RewardsGranted LastRewardsGranted() const = 0;
    // Of the offer that is made now.
    virtual std::string CurrentTierProductId() const = 0;
};

}
