#pragma once

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/ShapeModel.h"

namespace MatchGame {

// One way to match blocks of a colour.
struct Shape {
    // The special that such a match makes; null for a plain match.
    Ref<BlockDefinition> spawnBlockDefinition;
    ShapeModel shapeModel;
    // Where the match is shown, relative to the cell where it was found.
    Vector2 shapeCenter;
    // If the line across the match has at least this many blocks, counting the matched one, it breaks with the match. 0
    // for never.
    int32_t breakPerpendicular = 0;

    int32_t Size() const { return static_cast<int32_t>(shapeModel.roots.size()); }
    static void Describe(TypeDescription<Shape> type);
};

// What counts as a match. The first shape that fits wins, however many blocks a later one would take.
class MatchShapesDefinition : public NamedAsset {
public:
    std::vector<Shape> shapes;

    // The fewest and the most cells that a shape has; 1 without shapes.
    int32_t MinShapeSize() const;
    int32_t MaxShapeSize() const;
    static void Describe(TypeDescription<MatchShapesDefinition> type);
};

// Chooses a board's match shapes, by its gameplay modifiers and the configuration. Sets that are null are never chosen.
class ShapeSetSelector : public NamedAsset {
public:
    Ref<MatchShapesDefinition> matchShapesWithSquare;
    Ref<MatchShapesDefinition> matchShapesTappable;
    Ref<MatchShapesDefinition> matchShapesTappableWithSquare;
    Ref<MatchShapesDefinition> matchShapesTBomb;
    Ref<MatchShapesDefinition> matchShapesTBombWithSquare;

    const MatchShapesDefinition &SelectShapes(const MatchShapesDefinition &matchShapes, const BoardModel &board) const;
    static void Describe(TypeDescription<ShapeSetSelector> type);
};

// How the blocks of a match gather when it makes a special.
struct BlockSpawnEffect {
    Ref<BlockDefinition> spawnBlockDefinition;
    // Whether the other blocks fly to the special's cell instead of breaking in place.
    bool combineBlocks = false;
    // Whether the blocks that fly to the spawned special look like it.
    bool useSpawnedBlockForCombining = false;
    // Whether one more block of the same colour that lies beside the match breaks with it.
    bool breakStraggler = false;
    static void Describe(TypeDescription<BlockSpawnEffect> type);
};

class MatchSpawnEffectDefinition : public NamedAsset {
public:
    std::vector<BlockSpawnEffect> blockSpawnEffectList;

    // Returns how the blocks gather for this special. For plain matches, and for specials that aren't listed, they
    // don't gather.
    const BlockSpawnEffect &GetBlockSpawnEffect(const Ref<BlockDefinition> &special) const;
    static void Describe(TypeDescription<MatchSpawnEffectDefinition> type);
};

}
