#pragma once

#include "SecondEngine/Core/Block.h"

namespace PuzzleGame {

// A copy of a block that the view lets fly to a cell.
struct SeekerMoveData {
    Block seekerBlock;
    // The block that the seeker carries along, or none.
    Block otherBlock;
    Vector3Int destination;
    // In seconds.
    Fix64 delay, duration;
};

}
