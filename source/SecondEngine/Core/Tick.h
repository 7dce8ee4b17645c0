#pragma once

#include "SecondEngine/Core/Fix64.h"

namespace PuzzleGame {

// A step of the simulation. All steps are equally long, and the first one after a load is number 0.
struct Tick {
    int32_t tickNumber = 0;
    // In seconds.
    Fix64 duration;

    constexpr Fix64 ElapsedTime() const { return Fix64(tickNumber) * duration; }
    bool operator==(const Tick &) const = default;
};
std::string ToText(const Tick &tick);

}
