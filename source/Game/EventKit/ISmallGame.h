#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <string>

namespace Tarrowby {

// An event in whose popup the player plays with what won levels have brought.
class ISmallGame {
public:
    struct Standing {
        // The player's supply for playing, such as "12"; or the steps that he has made, such as "1/3".
        std::string Held;
        // What the next won level adds to the supply; 0 if nothing.
        int32_t PerWin = 0;
        // The prize that the player plays for now. Empty when all is won.
        Norvex::RewardModels NextPrize;
    };

    virtual ~ISmallGame() = default;
    virtual Standing CurrentStanding() const = 0;
};

}
