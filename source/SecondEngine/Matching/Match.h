#pragma once

#include "SecondEngine/Core/Block.h"

#include <vector>

namespace PuzzleGame {

class ShapeDefinition;

// Blocks that match.
struct Match {
    // The one whose neighbours were searched.
    Block instigator;
    // Where the shape lies.
    Vector3Int origin;
    std::vector<Vector3Int> cells;
    // The best shape among them.
    Ref<ShapeDefinition> shape;
    // The special that comes of it, or none.
    Ref<BlockDefinition> spawnBlockDefinition;
    // The index of the shape: later ones are better.
    int32_t matchQuality = 0;
};

}
