#pragma once

#include "SecondEngine/Core/BoardSpace.h"

#include <optional>
#include <vector>

namespace PuzzleGame {

class BlockMover;

// Keeps what blocks cover that are larger than one cell. Such a block stands on the cell at its lower left, and is the
// occupant and the holder of all of them.
class BigBlockFilter {
public:
    void Initialize(PuzzleGame::BlockMover &mover, PuzzleGame::BoardSpace &space);

    bool IsBigBlock(const Block &block) const { return Size(block) != Vector3Int::One; }
    // Makes it the occupant of its cells; true for a big one, which also claims them. One that is there already, or
    // would cover another big one, is an error.
    bool AddBlock(const Block &block);
    // It no longer stands, moves or claims anything.
    void UnReserve(const Block &block);
    // False where it wasn't there.
    bool RemoveBlockFromFilter(const Block &block);
    // The big block that covers the cell, or none.
    Block BlockAt(const Vector3Int &cell) const;

    static void Describe(TypeDescription<BigBlockFilter> type);

private:
    struct Cover {
        Block block;
        std::vector<Vector3Int> cells;
    };

    // A board without such traits has no big blocks.
    Vector3Int Size(const Block &block) const;
    std::vector<Cover>::iterator Find(const Block &block);

    Ref<Trait> width, height, depth;

    PuzzleGame::BlockMover *blockMover = nullptr;
    PuzzleGame::BoardSpace *boardSpace = nullptr;
    // There are only a few.
    std::vector<Cover> covers;
};

}
