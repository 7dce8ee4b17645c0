#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <string>

namespace Tarrowby {

// An event with a small game in its popup. Winning a level earns tickets or the like to play with, or counts as a step.
class ISmallGame {
public:
    struct Standing {
        // The player's supply of tickets or the like, such as "12"; or his steps so far, such as "1/3".
        std::string Held;
        // The tickets, steps or the like that the next won level brings; 0 if none.
        int32_t PerWin = 0;
        // The prize that the player plays for now. Empty when all is won.
        Norvex::RewardModels NextPrize;
    };

    virtual ~ISmallGame() = default;
    virtual Standing CurrentStanding() const = 0;
};

}
