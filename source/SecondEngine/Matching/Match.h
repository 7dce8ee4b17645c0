#pragma once

#include "SecondEngine/Core/Block.h"

#include <vector>

namespace PuzzleGame {

class ShapeDefinition;

// A group of blocks that match, with the shape that they form.
struct Match {
    // The block whose neighbours were searched.
    Block instigator;
    // The cell on which the shape's anchor lies.
    Vector3Int origin;
    std::vector<Vector3Int> cells;
    // The best shape that fits.
    Ref<ShapeDefinition> shape;
    // The special that the match makes, or none.
    Ref<BlockDefinition> spawnBlockDefinition;
    // The index of the shape: later ones are better.
    int32_t matchQuality = 0;
};

}
