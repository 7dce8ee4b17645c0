#pragma once

#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/SlotList.h"
#include "SecondEngine/Core/Trait.h"
#include "SecondEngine/Matching/Shape.h"

#include "Engine/Utilities/Randomizer.h"

namespace PuzzleGame {

class Block;
class BlockDefinition;
class BoardSimulator;
class MatchMechanic;

// A shape that counts as a match, and the special that comes of it, if any.
struct MatchShape {
    Ref<ShapeDefinition> definition;
    Ref<BlockDefinition> spawnBlock;

    const PuzzleGame::Shape &Shape() const { return definition->shape; }

    static void Describe(TypeDescription<MatchShape> type);
};

// All shapes that count as a match, from the smallest to the largest: of two that fit, the later one is better.
class MatchShapesDefinition final : public DataAsset {
public:
    std::vector<MatchShape> matchShapes;

    int32_t MinShapeSize() const { return matchShapes.empty() ? 0 : matchShapes.front().Shape().RayCount(); }
    void GetRandomizedList(Norvex::Randomizer &randomizer, std::vector<const Shape *> &list) const;

    static void Describe(TypeDescription<MatchShapesDefinition> type);
};

// Finds groups of connected blocks of one colour, and shapes in them. Each rule that needs a match maker has one of its
// own, with its own settings. A group is a list of cell numbers, in the order in which the cells were found.
class MatchMaker {
public:
    Ref<MatchMechanic> matchMechanic;

    // Adds the group that the block would belong to on this cell if the blocks on the two cells in `trade` were
    // swapped.
    void GetConnectedObjects(const Block &block, const Vector3Int &cell, SlotList &group,
                             const DualVector3Int &trade = {}) const;

    // The cells of the shape around the anchor; none unless all of them are in the group.
    void GetMatchedCells(const Vector3Int &anchor, const Shape &shape, const SlotList &group,
                         std::vector<Vector3Int> &matchedCells) const;
    // Whether the shape fits into the group in such a way that it contains the cell `origin`.
    bool MatchesShape(const Shape &shape, const SlotList &group, std::vector<Vector3Int> &matchedCells,
                      Vector3Int &matchOrigin, const Vector3Int &origin) const;
    // Whether any of the shapes fits anywhere in the group.
    bool MatchesAnyShape(const MatchShapesDefinition &shapes, const SlotList &group,
                         std::vector<Vector3Int> &matchedCells) const;

    bool HasValidMove() const;
    bool IsValidMove(const Vector3Int &cell0, const Vector3Int &cell1) const;

    static void Describe(TypeDescription<MatchMaker> type);

private:
    BoardSimulator &Simulator() const;
    struct Search {
        const BoardSimulator &simulator;
        SlotList &group;
        // The numbers of the two cells that are treated as if their blocks were swapped.
        int32_t traded0, traded1;
    };
    void Connect(const Search &search, const Block &block, int32_t cell) const;
    bool FitsAnywhere(const Shape &shape, const SlotList &group, std::vector<Vector3Int> &matchedCells,
                      Vector3Int &matchOrigin, const Vector3Int *origin) const;

    // Blocks connect if they have the same value of this trait, and not its default one.
    Ref<Trait> colorTrait;
    // A block with this trait can be tapped, which is a move by itself.
    Ref<Trait> breakableTapTrait;
    // The trait whose default value is the layer in which HasValidMove looks for moves. Null stands for layer 0.
    Ref<Trait> depth;
    // Blocks that don't pass this filter join no group.
    TraitFilter matchFilter;
    mutable Shape::BreadthFirstEnumerator shapeEnumerator;
};

}
