/*
 * Stores the state of a board's cells in lists indexed by small cell numbers: neighbours, holders
 * and occupants. RequireNumber() hands out these numbers, and a grid finds them again by
 * coordinates. Taking a cell off the board keeps its number and its entries; only Clear() starts
 * the numbering anew. When a cell is given up or unlocked, the state is updated first and the
 * callback runs last, so the callback may claim the cell at once.
 */
#include "SecondEngine/Core/BoardSpace.h"

#include <algorithm>

namespace PuzzleGame {

const Block BoardSpace::none;

// --- Bounds ---

void BoardSpace::Bounds::Encapsulate(const Vector3Int &cell) {
    // The empty box has its corners the wrong way round, INT32_MAX and INT32_MIN, so the first
    // cell becomes both corners without a special case.
    min = {std::min(min.x, cell.x), std::min(min.y, cell.y), std::min(min.z, cell.z)};
    max = {std::max(max.x, cell.x), std::max(max.y, cell.y), std::max(max.z, cell.z)};
}

Vector3Int BoardSpace::Bounds::Size() const { return max - min + Vector3Int::One; }

// A cell reaches from its coordinate to the next one: for cells 0 to 8 the centre is 8 * 0.5 + 0 +
// 0.5 = 4.5.
float BoardSpace::Bounds::Center(int32_t origin, int32_t terminus) {
    return float(terminus - origin) * 0.5f + float(origin) + 0.5f;
}

Vector3 BoardSpace::Bounds::LocalCenter() const {
    return {Center(min.x, max.x), Center(min.y, max.y), Center(min.z, max.z)};
}

// --- Cells ---

void BoardSpace::Add(const Vector3Int &cell) {
    ++changes;
    boardCells.Add(RequireNumber(cell));
    bounds.Encapsulate(cell);
}

void BoardSpace::Remove(const Vector3Int &cell) {
    ++changes;
    boardCells.Remove(NumberOf(cell));
    // The removed cell may have been on the edge, so the box is built again from the rest.
    bounds.Clear();
    for (const Vector3Int &rest : Cells())
        bounds.Encapsulate(rest);
}

void BoardSpace::Clear() {
    Initialize();
    boardCells.Clear();
    bounds.Clear();
    cells.clear();
    neighbors.clear();
    holders.clear();
    occupants.clear();
    std::ranges::fill(grid.numbers, int16_t(-1));
}

void BoardSpace::Initialize() {
    ++changes;
    std::ranges::fill(holders, Block());
    std::ranges::fill(occupants, Block());
    blockMutexes.Initialize();
    cellMutexes.Initialize();
    occupiedCells.Clear();
    unreservedCells.Clear();
}

int32_t BoardSpace::RequireNumber(const Vector3Int &cell) {
    const int32_t known = NumberOf(cell);
    if (known >= 0)
        return known;
    const Vector3Int place = cell - grid.origin;
    if (std::min({place.x, place.y, place.z}) < 0 || place.x >= grid.size.x || place.y >= grid.size.y ||
        place.z >= grid.size.z)
        GrowGrid(cell);
    const int32_t number = NumberLimit();
    // Computed anew, because GrowGrid() may have moved the origin.
    const Vector3Int inGrid = cell - grid.origin;
    grid.numbers[size_t(inGrid.x + grid.size.x * (inGrid.y + grid.size.y * inGrid.z))] = int16_t(number);
    cells.push_back(cell);
    static constexpr Vector3Int steps[]{{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    Neighbors &around = neighbors.emplace_back();
    // Links both ways. A neighbour without a number stays -1 here until it gets one and fills in
    // this entry itself.
    for (size_t i = 0; i < around.size(); ++i) {
        around[i] = NumberOf(cell + steps[i]);
        // Opposite steps are neighbours in the list, so `i ^ 1` leads back.
        if (around[i] >= 0)
            neighbors[size_t(around[i])][i ^ 1] = number;
    }
    holders.emplace_back();
    occupants.emplace_back();
    return number;
}

void BoardSpace::GrowGrid(const Vector3Int &cell) {
    // Limits for the grid, since a file may name any cell. No playable board needs more.
    constexpr int32_t farthest = 1000;
    constexpr int64_t largest = 30'000;
    if (std::max({cell.x, cell.y, cell.z}) > farthest || std::min({cell.x, cell.y, cell.z}) < -farthest)
        throw OutOfRangeError("The cell " + ToText(cell) + " is too far away");
    Bounds box;
    for (const Vector3Int &known : cells)
        box.Encapsulate(known);
    box.Encapsulate(cell);
    // Leaves room for more cells: most boards are read cell by cell, and each growth builds the grid anew.
    const Vector3Int size = box.Size() + Vector3Int(4, 4, 0);
    // Cells up to 1000 away allow a product near 8 billion, too much for 32 bits. The limit also
    // keeps every cell number within int16_t.
    if (int64_t(size.x) * size.y * size.z > largest)
        throw OutOfRangeError("With the cell " + ToText(cell) + " the board becomes too large");
    grid.origin = box.min;
    grid.size = size;
    grid.numbers.assign(size_t(size.x) * size_t(size.y) * size_t(size.z), -1);
    // Cells keep their numbers and only their places in the grid change, so lists indexed by
    // number stay right.
    for (size_t number = 0; number < cells.size(); ++number) {
        const Vector3Int place = cells[number] - grid.origin;
        grid.numbers[size_t(place.x + size.x * (place.y + size.y * place.z))] = int16_t(number);
    }
}

// --- Locks ---

bool BoardSpace::IsLocked(const Vector3Int &cell) const {
    const int32_t number = NumberOf(cell);
    return number >= 0 && cellMutexes.IsLocked({number, cell});
}

bool BoardSpace::TryLock(const Vector3Int &cell, Locker owner) {
    ++changes;
    return cellMutexes.TryLock({RequireNumber(cell), cell}, owner);
}

void BoardSpace::Unlock(const Vector3Int &cell, Locker owner) {
    ++changes;
    cellMutexes.Unlock({RequireNumber(cell), cell}, owner);
    Vacated(cell);
}

void BoardSpace::Unlock(const Block &block, Locker owner) {
    ++changes;
    const Block kept = block;
    blockMutexes.Unlock(kept, owner);
    if (HolderOf(kept.Cell()) == kept)
        onBlockUnlocked(kept);
}

// --- Reservations and occupants ---

void BoardSpace::Reserve(const Vector3Int &cell, const Block &block) {
    ++changes;
    const int32_t number = RequireNumber(cell);
    unreservedCells.Remove(number);
    holders[size_t(number)] = block;
}

bool BoardSpace::Unreserve(const Vector3Int &cell, const Block &block) {
    ++changes;
    const int32_t number = RequireNumber(cell);
    Block &holder = holders[size_t(number)];
    // An empty holder lets the call through, even with an empty block, which is how
    // FinalBoardSetup() lists the empty cells.
    if (holder && holder != block)
        return false;
    holder = nullptr;
    unreservedCells.Add(number);
    Vacated(cell);
    return true;
}

void BoardSpace::Vacated(const Vector3Int &cell) {
    // Looks only at the holder, so a cell that is still locked is reported too. The copy stays
    // valid if the callback changes the list that the reference points into.
    if (!IsReserved(cell))
        onCellVacated(Vector3Int(cell));
}

void BoardSpace::AddOccupant(const Vector3Int &cell, const Block &block) {
    ++changes;
    const int32_t number = RequireNumber(cell);
    occupants[size_t(number)] = block;
    occupiedCells.Add(number);
}

void BoardSpace::RemoveOccupant(const Vector3Int &cell, const Block &block) {
    ++changes;
    const int32_t number = NumberOf(cell);
    // An empty block would equal an empty occupant, hence the last test.
    if (number < 0 || occupants[size_t(number)] != block || !block)
        return;
    occupiedCells.Remove(number);
    occupants[size_t(number)] = nullptr;
}

}
