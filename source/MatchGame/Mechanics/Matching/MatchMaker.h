#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"
#include "MatchGame/Mechanics/Matching/MoveFilter.h"

namespace MatchGame {

// What a mechanic takes for a match: a part of the settings of all that look for matches or moves.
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

// What they gave the mechanic for its board.
struct ChosenShapes {
    const MatchShapesDefinition *shapes = nullptr;
};

// Empty, and of that size. The memory serves again.
template <typename T>
void ResetGrid(Grid<T> &grid, const Vector2Int &size) {
    if (grid.Size() == size)
        std::fill(grid.begin(), grid.end(), T());
    else
        grid = Grid<T>(size);
}

// Blocks of a colour that hang together: in the order in which the search came upon them, and by cell.
class BlockGroup {
public:
    struct Member {
        Vector2Int cell;
        BlockModel *block;
    };

    const Vector2Int &Size() const { return byCell.Size(); }
    const std::vector<Member> &Members() const { return members; }
    int32_t Count() const { return static_cast<int32_t>(members.size()); }
    // None outside of the board, too.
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
// It only reads the board: a swap is looked at as if it had been made. Its lists are used again from call to call, so
// every mechanic has a match maker of its own.
class MatchMaker {
public:
    // Two cells to swap, or the same cell twice for a tap.
    using Move = std::array<Vector2Int, 2>;

    explicit MatchMaker(int depth) : depth(depth) {}

    // The blocks that are reached from this one by steps between neighbours with a colour in common. Only coloured
    // blocks that can be matched and broken take part. Those that were found since StartSearch are passed over.
    BlockGroup &GetConnectedObjects(const BoardModel &board, BlockModel &block);
    void StartSearch(const BoardModel &board) { ResetGrid(visited, board.GridSize()); }
    bool WasFound(const BlockModel &block) const { return visited[block.GridKey()]; }

    // The first shape that the group forms somewhere; none when there is none.
    static const Shape *MatchesAnyShape(const MatchShapesDefinition &shapes, const BlockGroup &group);
    // The same for the group of the block.
    const Shape *FindMatch(const BoardModel &board, const MatchShapesDefinition &shapes, BlockModel &block);
    // What a match of the shape takes of the group when it is anchored at the cell; nothing when it doesn't fit there.
    // Extensions go on along the directions of the shape's cells.
    void GetMatchedBlocks(const Shape &shape, const BlockGroup &group, const Vector2Int &cell, Blocks &matchedBlocks,
                          bool matchExtensions, const MatchShapesDefinition &shapes);

    // The combo of a block that was moved and the one it was moved onto.
    static const Combo *MatchesAnyCombo(const BoardModel &board, const MatchCombos &combos, BlockModel *block0,
                                        BlockModel *block1);

    // Whether the player's swap or tap would do something: match, set off a combo or, with singles, break a block that
    // needs no match for that.
    bool IsValidMove(const BoardModel &board, const Move &move, const MatchShapesDefinition &shapes,
                     const MatchCombos &combos, bool allowSingles);
    bool HasValidMove(const BoardModel &board, const MatchShapesDefinition &shapes, const MatchCombos &combos,
                      bool allowSingles);
    // All of them, column by column. A swap stands with the block that is lower or further left, or that goes to an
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
