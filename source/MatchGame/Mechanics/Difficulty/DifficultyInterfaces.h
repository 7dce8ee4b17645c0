#pragma once

#include "MatchGame/Board/BoardDefinition.h"

// Interfaces of the mechanics that tune a level's difficulty. Simulator::GetMechanic finds a mechanic by its interface.
namespace MatchGame {

// Compares the player's progress with what the level's tuning aims at.
class IDifficultyController {
public:
    // How much to adjust the difficulty, from -1 to 1. The level's tuning decides what each value changes.
    virtual double PID() const = 0;

protected:
    ~IDifficultyController() = default;
};

// Decides how often each of the board's colours comes.
class IRuntimeColorWeight {
public:
    // Whether baseColorRatio has more colours than dcwColorRatio. Also true if one of them is missing. An invalid one
    // gives false if strict, and otherwise counts as missing.
    virtual bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict) const = 0;

protected:
    ~IRuntimeColorWeight() = default;
};

}
