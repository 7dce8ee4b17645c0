#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The components that show a streak on the cards around a level.
namespace Tarrowby {

class ISurfStreakProgressBarComponent {
public:
    virtual ~ISurfStreakProgressBarComponent() = default;
    // At once.
    virtual void SetupProgressBar(int32_t progress, int32_t progressMax) = 0;
    // Ends what it animates.
    virtual void Cleanup() = 0;
};

// The shell that opens on the boosters of a tier.
class ISurfStreakV2RewardBoostersComponent {
public:
    virtual ~ISurfStreakV2RewardBoostersComponent() = default;
    virtual void Setup(int32_t surfStreakCurrentTier, const std::vector<std::string> &boosterIDs,
                       int32_t surfStreakPreviousTier) = 0;
    virtual void PlayOpenStartShellAnimation() = 0;
};

}
