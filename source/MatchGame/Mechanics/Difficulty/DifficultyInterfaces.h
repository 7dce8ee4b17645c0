#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// Interfaces of the mechanics that tune a level's difficulty, for other rules. Simulator::GetMechanic finds them.
namespace MatchGame {

// Compares the player's progress with what the level wants.
class IDifficultyController {
public:
    // From -1 to 1.
    virtual double PID() const = 0;

protected:
    ~IDifficultyController() = default;
};

// Decides how often each of the board's colours comes.
class IRuntimeColorWeight {
public:
    // With strict, one invalid ratio is enough to return false.
    virtual bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict) const = 0;

protected:
    ~IRuntimeColorWeight() = default;
};

}
