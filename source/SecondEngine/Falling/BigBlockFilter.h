#pragma once

#include "SecondEngine/Core/BoardSpace.h"

#include <optional>
#include <vector>

namespace PuzzleGame {

class BlockMover;

// Keeps the cells of blocks that are larger than one cell. Such a block stands on the cell at its lower left, and is
// the occupant and the holder of all its cells.
class BigBlockFilter {
public:
    void Initialize(PuzzleGame::BlockMover &mover, PuzzleGame::BoardSpace &space);

    bool IsBigBlock(const Block &block) const { return Size(block) != Vector3Int::One; }
    // Makes the block the occupant of its cells. A big block also claims them, and the function returns true. Throws if
    // the big block is there already, or would cover another one.
    bool AddBlock(const Block &block);
    // Takes the block off its cells, ends its move and gives up what it has claimed.
    void UnReserve(const Block &block);
    // Forgets a big block. False if it wasn't there.
    bool RemoveBlockFromFilter(const Block &block);
    // The big block that covers the cell, or none.
    Block BlockAt(const Vector3Int &cell) const;

    static void Describe(TypeDescription<BigBlockFilter> type);

private:
    struct Cover {
        Block block;
        std::vector<Vector3Int> cells;
    };

    // The block's size in cells; 1 in each direction for which the block has no trait.
    Vector3Int Size(const Block &block) const;
    std::vector<Cover>::iterator Find(const Block &block);

    Ref<Trait> width, height, depth;

    PuzzleGame::BlockMover *blockMover = nullptr;
    PuzzleGame::BoardSpace *boardSpace = nullptr;
    // A plain list, since there are only a few big blocks.
    std::vector<Cover> covers;
};

}
