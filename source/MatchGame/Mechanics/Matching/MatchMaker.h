#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"
#include "MatchGame/Mechanics/Matching/MoveFilter.h"

namespace MatchGame {

// What counts as a match. These settings are part of all mechanics that look for matches or moves.
struct MatchRules {
    Ref<MatchShapesDefinition> matchShapes;
    // Chooses other shapes for some boards.
    Ref<ShapeSetSelector> shapeSetSelector;
    Ref<MatchCombosDefinition> matchCombos;

    const MatchShapesDefinition &SelectShapes(const BoardModel &board) const {
        return shapeSetSelector ? shapeSetSelector->SelectShapes(*matchShapes, board) : *matchShapes;
    }
    template <typename Settings>
    static void DescribeIn(TypeDescription<Settings> &type) {
        type.template Field<&MatchRules::matchShapes>("matchShapes")
            .template Field<&MatchRules::shapeSetSelector>("shapeSetSelector")
            .template Field<&MatchRules::matchCombos>("matchCombos");
    }
};

// The match shapes that a mechanic uses on its board. MatchRules chooses them.
struct ChosenShapes {
    const MatchShapesDefinition *shapes = nullptr;
};

// Empties the grid and gives it this size. Reuses the memory if the size is the same.
template <typename T>
void ResetGrid(Grid<T> &grid, const Vector2Int &size) {
    if (grid.Size() == size)
        std::fill(grid.begin(), grid.end(), T());
    else
        grid = Grid<T>(size);
}

// Connected blocks of one colour, listed in the order in which the search found them. Find looks them up by cell.
class BlockGroup {
public:
    struct Member {
        Vector2Int cell;
        BlockModel *block;
    };

    const Vector2Int &Size() const { return byCell.Size(); }
    const std::vector<Member> &Members() const { return members; }
    int32_t Count() const { return static_cast<int32_t>(members.size()); }
    // Returns null if the group has no block there, also outside of the board.
    BlockModel *Find(const Vector2Int &cell) const { return byCell.HasKey(cell) ? byCell[cell] : nullptr; }

    void Clear(const Vector2Int &gridSize);
    void Add(const Member &member);
    void Remove(const BlockModel &block);

private:
    std::vector<Member> members;
    Grid<BlockModel *> byCell;
};

// Finds groups of blocks, the shapes that they form, and the moves that would form one, at one depth of a board.
//
// It only reads the board: a swap is examined as if it had been made. Its lists are reused from call to call, so every
// mechanic has a match maker of its own.
class MatchMaker {
public:
    // Two cells to swap, or the same cell twice for a tap.
    using Move = std::array<Vector2Int, 2>;

    explicit MatchMaker(int depth) : depth(depth) {}

    // Returns the blocks that are reached from this one by steps between neighbours with a colour in common. Only
    // coloured blocks that can be matched and broken take part. Blocks that were found since StartSearch are skipped.
    BlockGroup &GetConnectedObjects(const BoardModel &board, BlockModel &block);
    void StartSearch(const BoardModel &board) { ResetGrid(visited, board.GridSize()); }
    bool WasFound(const BlockModel &block) const { return visited[block.GridKey()]; }

    // Returns the first shape that the group forms; null when it forms none.
    static const Shape *MatchesAnyShape(const MatchShapesDefinition &shapes, const BlockGroup &group);
    // Returns the first shape that the block's group forms; null for none.
    const Shape *FindMatch(const BoardModel &board, const MatchShapesDefinition &shapes, BlockModel &block);
    // Adds the blocks that match when the shape is placed at the cell, if it fits there. With matchExtensions, also
    // adds the blocks of the group that continue the shape.
    void GetMatchedBlocks(const Shape &shape, const BlockGroup &group, const Vector2Int &cell, Blocks &matchedBlocks,
                          bool matchExtensions, const MatchShapesDefinition &shapes);

    // Returns the combo of a moved block and the one that it was moved onto; null for none.
    static const Combo *MatchesAnyCombo(const BoardModel &board, const MatchCombos &combos, BlockModel *block0,
                                        BlockModel *block1);

    // Whether the player's swap or tap would do something: match, set off a combo or, with allowSingles, break a block
    // that needs no match for that.
    bool IsValidMove(const BoardModel &board, const Move &move, const MatchShapesDefinition &shapes,
                     const MatchCombos &combos, bool allowSingles);
    bool HasValidMove(const BoardModel &board, const MatchShapesDefinition &shapes, const MatchCombos &combos,
                      bool allowSingles);
    // Finds all moves, column by column. A swap begins with the lower or left block, or with the one that goes to an
    // empty cell.
    void FindMoves(const BoardModel &board, const MatchShapesDefinition &shapes, const MatchCombos &combos,
                   std::vector<Move> &moves);

private:
    using Member = BlockGroup::Member;
    class View;
    struct Step {
        Member from;
        uint32_t triedSides;
    };

    void Flood(const View &view, const Member &start);
    void Visit(const Member &member);
    void AddPerpendicular(const Shape &shape, const BlockGroup &from, Blocks &matchedBlocks,
                          const MatchShapesDefinition &shapes);
    bool IsValidTap(const BoardModel &board, const Vector2Int &cell) const;

    int depth;
    MoveFilter filter;
    BlockGroup group;
    Grid<uint8_t> visited;
    std::vector<Step> path;
    BlockGroup arm;
    Blocks arms;
};

}
