#pragma once

namespace Tarrowby {

class MultiplierWinStreakProgressCoordinator;

// A component that shows the tiers of a streak, and what it multiplies the score by.
class IStandardizedMultiplierProgressionBarView {
public:
    virtual ~IStandardizedMultiplierProgressionBarView() = default;
    virtual void Initialize(MultiplierWinStreakProgressCoordinator &coordinator) = 0;
    virtual void Cleanup() = 0;

    // Warns again and again that a loss would cost the streak.
    virtual void AnimatePossibleProgressionLoss() = 0;
    virtual void StopPossibleProgressionLoss() = 0;
    virtual void HighlightNextWinStreakKeyRed() = 0;
};

}
