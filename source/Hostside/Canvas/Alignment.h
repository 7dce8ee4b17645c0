#pragma once

#include "Foundation/Geometry.h"

namespace Hostside {

// Where something smaller stands in an area.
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

// The part of the spare room that is left of it and above it: 0, 0.5 or 1.
constexpr Vector2 SpareBefore(Alignment alignment) {
    return {float(int(alignment) % 3) / 2, float(int(alignment) / 3) / 2};
}

}

using namespace Hostside;
