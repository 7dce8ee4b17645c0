#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// What rules ask of the mechanics that tune a level's difficulty. They find them with Simulator::GetMechanic.
namespace MatchGame {

// Compares the player's progress with what the level wants.
class IDifficultyController {
public:
    // From -1 to 1.
    virtual double PID() const = 0;

protected:
    ~IDifficultyController() = default;
};

// Shares out the board's colours.
class IRuntimeColorWeight {
public:
    // Strict: one unusable ratio is enough to say no.
    virtual bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict) const = 0;

protected:
    ~IRuntimeColorWeight() = default;
};

}
