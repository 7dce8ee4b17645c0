#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {

// The position of a smaller thing within an area.
enum class Alignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};

// The share of the spare room that is to the left of the aligned thing, and the share above it: each 0, 0.5 or 1.
constexpr Vector2 SpareBefore(Alignment alignment) {
    return {float(int(alignment) % 3) / 2, float(int(alignment) / 3) / 2};
}

}

using namespace Hostside;
