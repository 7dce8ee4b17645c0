#pragma once

#include <cstdint>

namespace Tarrowby {

// --- Receivers of rewards ---

// Implemented by what can hold balls that are paid as rewards: the challenge, and purchases for it.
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
