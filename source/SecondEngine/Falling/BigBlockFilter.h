#pragma once

#include "SecondEngine/Core/BoardSpace.h"

#include <optional>
#include <vector>

namespace PuzzleGame {

class BlockMover;

// Knows the cells of each block that is larger than one cell. Such a block's position is the cell at its lower left,
// but it occupies and reserves all its cells.
class BigBlockFilter {
public:
    void Initialize(PuzzleGame::BlockMover &mover, PuzzleGame::BoardSpace &space);

    bool IsBigBlock(const Block &block) const { return Size(block) != Vector3Int::One; }
    // Makes the block the occupant of its cells. Reserves the cells of a big block, to keep other blocks out. Returns
    // whether the block is big. Throws if a big block is added twice, or would cover another one.
    bool AddBlock(const Block &block);
    // Takes the block off its cells, ends its move and frees the cells that it has reserved.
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
