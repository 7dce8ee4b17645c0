#pragma once

#include <cstdint>

namespace Tarrowby {

// What the events of the bingo take as rewards.

// A challenge, as the source of the balls that it earns.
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
