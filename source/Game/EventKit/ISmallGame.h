#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <string>

namespace Tarrowby {

// An event in whose popup the player plays with what won levels have brought. This is what he sees at a glance.
class ISmallGame {
public:
    struct Standing {
        // What he has to play with: "12", or "1/3" for the steps of a way.
        std::string Held;
        // What the next won level brings; 0 where it would bring nothing.
        int32_t PerWin = 0;
        // What he plays for now. None when all is won.
        Norvex::RewardModels NextPrize;
    };

    virtual ~ISmallGame() = default;
    virtual Standing CurrentStanding() const = 0;
};

}
