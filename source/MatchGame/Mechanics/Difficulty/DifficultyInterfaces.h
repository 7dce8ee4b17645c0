#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// Interfaces of the mechanics that tune a level's difficulty. Simulator::GetMechanic finds a mechanic by its interface.
namespace MatchGame {

// Compares the player's progress with what the level's tuning aims at.
class IDifficultyController {
public:
    // The result by which other mechanics tune the difficulty, from -1 to 1.
    virtual double PID() const = 0;

protected:
    ~IDifficultyController() = default;
};

// Decides how often each of the board's colours comes.
class IRuntimeColorWeight {
public:
    // Whether baseColorRatio has more colours than dcwColorRatio. True if one of them is missing; if one is invalid,
    // the opposite of strict.
    virtual bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict) const = 0;

protected:
    ~IRuntimeColorWeight() = default;
};

}
