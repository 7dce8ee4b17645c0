#pragma once

#include <cstdint>

namespace Tarrowby {

// What can receive balls that are paid as rewards: the bingo's challenge, and purchases, which pass the balls on to it.
class IBingoBallHolder {
public:
    virtual ~IBingoBallHolder() = default;
    virtual int32_t BallsEarned() const = 0;
    virtual void SetBallsEarned(int32_t balls) = 0;
};

class IBingoSpinHolder {
public:
    virtual ~IBingoSpinHolder() = default;
    virtual void AddSpinReward(int32_t spinsToAdd) = 0;
};

}
