/*
 * Keeps a list of the cells under each block larger than one cell, and writes that occupancy into
 * the board space. AddBlock builds an entry, UnReserve and RemoveBlockFromFilter drop it, and
 * BlockAt searches the entries for a cell. Blocks of one cell never enter the list; they go
 * straight to the board or the mover. Initialize must run first, since the pointers to both are
 * null until then.
 */
#include "SecondEngine/Falling/BigBlockFilter.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Falling/BlockMover.h"

#include <algorithm>

namespace PuzzleGame {

void BigBlockFilter::Describe(TypeDescription<BigBlockFilter> type) {
    type.Fields<&BigBlockFilter::width, &BigBlockFilter::height, &BigBlockFilter::depth>();
}

void BigBlockFilter::Initialize(PuzzleGame::BlockMover &mover, PuzzleGame::BoardSpace &space) {
    blockMover = &mover;
    boardSpace = &space;
    covers.clear();
}

Vector3Int BigBlockFilter::Size(const Block &block) const {
    const auto extent = [&](const Ref<Trait> &trait) { return trait ? block.GetTraitValue(trait) : 1; };
    return {extent(width), extent(height), extent(depth)};
}

std::vector<BigBlockFilter::Cover>::iterator BigBlockFilter::Find(const Block &block) {
    return std::ranges::find(covers, block, &Cover::block);
}

Block BigBlockFilter::BlockAt(const Vector3Int &cell) const {
    const auto found =
        std::ranges::find_if(covers, [&](const Cover &cover) { return std::ranges::count(cover.cells, cell) > 0; });
    return found != covers.end() ? found->block : Block();
}

bool BigBlockFilter::AddBlock(const Block &block) {
    const Vector3Int size = Size(block);
    if (size == Vector3Int::One) {
        boardSpace->AddOccupant(block.Cell(), block);
        return false;
    }
    if (Find(block) != covers.end())
        throw DuplicateKeyError("The block " + ToText(block) + " is on the board already");
    // Gathers and checks the cells before it touches the board, so a throw leaves both the board
    // and `covers` as they were. A block at (2, 3, 0) with the size (2, 2, 1) gets (2, 3, 0), (2,
    // 4, 0), (3, 3, 0) and (3, 4, 0).
    Cover cover{block, {}};
    for (int32_t x = 0; x < size.x; ++x) {
        for (int32_t y = 0; y < size.y; ++y) {
            for (int32_t z = 0; z < size.z; ++z) {
                const Vector3Int cell = block.Cell() + Vector3Int(x, y, z);
                if (BlockAt(cell))
                    throw DuplicateKeyError("The cell " + ToText(cell) + " is covered already");
                cover.cells.push_back(cell);
            }
        }
    }
    for (const Vector3Int &cell : cover.cells) {
        boardSpace->AddOccupant(cell, block);
        boardSpace->Reserve(cell, block);
    }
    covers.push_back(std::move(cover));
    return true;
}

void BigBlockFilter::UnReserve(const Block &block) {
    const auto found = Find(block);
    if (found == covers.end()) {
        blockMover->Halt(block);
        boardSpace->RemoveOccupant(block.Cell(), block);
        return;
    }
    // Removes the block from `covers` before its cells are freed, since handlers may then add a new block there.
    const Block kept = block;
    const std::vector<Vector3Int> cells = std::move(found->cells);
    covers.erase(found);
    // Takes the block off all its cells before the first reservation ends, so that no freed cell
    // lies beside one that the block still occupies.
    for (const Vector3Int &cell : cells)
        boardSpace->RemoveOccupant(cell, kept);
    for (const Vector3Int &cell : cells)
        boardSpace->Unreserve(cell, kept);
}

bool BigBlockFilter::RemoveBlockFromFilter(const Block &block) {
    const auto found = Find(block);
    if (found == covers.end())
        return false;
    // Drops only the entry. The occupants and reservations on the board stay as they are.
    covers.erase(found);
    return true;
}

}
