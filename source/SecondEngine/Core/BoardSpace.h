#pragma once

#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/MutexSet.h"
#include "SecondEngine/Core/SlotList.h"

#include <array>
#include <vector>

namespace PuzzleGame {

// The cells of a board, with their blocks and locks. Any set of cells can be a board.
//
// A cell's occupant is the block that stands on it or is passing it. Its holder is the block that rests there or is
// moving there. The cell is free for a new block if it has no holder and isn't locked.
class BoardSpace {
public:
    // The box around some cells.
    class Bounds {
    public:
        Vector3Int min = emptyMin, max = emptyMax;

        void Clear() { *this = {}; }
        void Encapsulate(const Vector3Int &cell);
        bool Contains(const Vector3Int &cell) const {
            return cell.x >= min.x && cell.x <= max.x && cell.y >= min.y && cell.y <= max.y && cell.z >= min.z &&
                   cell.z <= max.z;
        }
        Vector3Int Size() const;
        // The centre of the box as it is drawn, where a cell is 1 wide.
        Vector3 LocalCenter() const;
        static float Center(int32_t origin, int32_t terminus);

        bool operator==(const Bounds &) const = default;

    private:
        static constexpr Vector3Int emptyMin{INT32_MAX, INT32_MAX, INT32_MAX};
        static constexpr Vector3Int emptyMax{INT32_MIN, INT32_MIN, INT32_MIN};
    };

    using CellCallback = Delegate<void(const Vector3Int &cell)>;
    using BlockCallback = Delegate<void(const Block &block)>;

    // Calls onCellVacated for each cell that became free, and onBlockUnlocked for each resting block that was unlocked.
    BoardSpace(CellCallback onCellVacated, BlockCallback onBlockUnlocked)
        : onCellVacated(std::move(onCellVacated)), onBlockUnlocked(std::move(onBlockUnlocked)) {}

    // --- Cells ---

    SlotView<Vector3Int> Cells() const { return {boardCells, cells}; }
    const Bounds &BoardBounds() const { return bounds; }
    bool Contains(const Vector3Int &cell) const { return boardCells.Contains(NumberOf(cell)); }
    // Add() and Remove() call no callback.
    void Add(const Vector3Int &cell);
    void Remove(const Vector3Int &cell);
    // Forgets all cells, and their numbers.
    void Clear();
    // Forgets all blocks and locks, but keeps the cells.
    void Initialize();

    // Returns the cell's number, or -1 if it has none yet. Numbers are small and last until Clear(), so that rules can
    // index lists by them.
    int32_t NumberOf(const Vector3Int &cell) const {
        const uint32_t x = uint32_t(cell.x - grid.origin.x), y = uint32_t(cell.y - grid.origin.y),
                       z = uint32_t(cell.z - grid.origin.z);
        if (x >= uint32_t(grid.size.x) || y >= uint32_t(grid.size.y) || z >= uint32_t(grid.size.z))
            return -1;
        return grid.numbers[x + size_t(grid.size.x) * (y + size_t(grid.size.y) * z)];
    }
    int32_t RequireNumber(const Vector3Int &cell);
    const Vector3Int &CellAt(int32_t number) const { return cells[size_t(number)]; }
    // The numbers of the neighbouring cells: left, right, up, down, and in the layers behind and in front.
    using Neighbors = std::array<int32_t, 6>;
    const Neighbors &NeighborsOf(int32_t number) const { return neighbors[size_t(number)]; }
    // All cell numbers are below this.
    int32_t NumberLimit() const { return int32_t(cells.size()); }

    const SlotList &UnreservedNumbers() const { return unreservedCells; }

    // Grows with every change of cells, blocks and locks, so that a rule need not look again at a board that stands
    // still.
    uint32_t Changes() const { return changes; }

    // --- Locks ---

    bool IsLocked(const Vector3Int &cell) const;
    bool TryLock(const Vector3Int &cell, Locker owner);
    void Unlock(const Vector3Int &cell, Locker owner);
    bool IsLocked(const Block &block) const { return blockMutexes.IsLocked(block); }
    bool TryLock(const Block &block, Locker owner) {
        ++changes;
        return blockMutexes.TryLock(block, owner);
    }
    void Unlock(const Block &block, Locker owner);

    // Whether the cell is on the board, and neither locked nor held.
    bool IsFree(const Vector3Int &cell) const { return IsFree(NumberOf(cell)); }

    // The functions below take cell numbers, for rules that look at many cells. They also accept the -1 that NumberOf
    // returns for an unknown cell.

    bool Contains(int32_t number) const { return boardCells.Contains(number); }
    bool IsLocked(int32_t number) const { return number >= 0 && cellMutexes.IsLocked({number, {}}); }
    bool IsFree(int32_t number) const {
        return boardCells.Contains(number) && !holders[size_t(number)] && !cellMutexes.IsLocked({number, {}});
    }
    const Block &OccupantAt(int32_t number) const { return number < 0 ? none : occupants[size_t(number)]; }

    // --- Reservations ---

    bool IsReserved(const Vector3Int &cell) const { return bool(HolderOf(cell)); }
    const Block &HolderOf(const Vector3Int &cell) const { return At(holders, cell); }
    void Reserve(const Vector3Int &cell, const Block &block);
    // Ends the block's claim to the cell. False if another block holds it.
    bool Unreserve(const Vector3Int &cell, const Block &block);
    // Calls onCellVacated if no block holds the cell.
    void Vacated(const Vector3Int &cell);
    // The cells that were given up and that no block has claimed since.
    SlotView<Vector3Int> UnreservedCells() const { return {unreservedCells, cells}; }

    // --- Occupants ---

    // The cells on which blocks stand. TryGetOccupant() returns the blocks themselves.
    SlotView<Vector3Int> OccupiedCells() const { return {occupiedCells, cells}; }
    void AddOccupant(const Vector3Int &cell, const Block &block);
    // Does nothing if another block is on the cell.
    void RemoveOccupant(const Vector3Int &cell, const Block &block);
    // The block on the cell, or none. The reference changes with the board, so copy the block before you change the
    // board.
    const Block &TryGetOccupant(const Vector3Int &cell) const { return At(occupants, cell); }

private:
    // A cell with its number, in the form that MutexSet expects.
    struct NumberedCell {
        int32_t number;
        Vector3Int cell;
        friend int32_t NumberOf(const NumberedCell &cell) { return cell.number; }
        friend std::string ToText(const NumberedCell &cell) { return PuzzleGame::ToText(cell.cell); }
    };

    // Finds the numbers of cells by their coordinates.
    struct Grid {
        Vector3Int origin, size;
        std::vector<int16_t> numbers;
    };

    const Block &At(const std::vector<Block> &blocks, const Vector3Int &cell) const {
        const int32_t number = NumberOf(cell);
        return number < 0 ? none : blocks[size_t(number)];
    }
    void GrowGrid(const Vector3Int &cell);

    static const Block none;

    const CellCallback onCellVacated;
    const BlockCallback onBlockUnlocked;
    Grid grid;
    Bounds bounds;
    std::vector<Vector3Int> cells;
    std::vector<Neighbors> neighbors;
    std::vector<Block> holders, occupants;
    SlotList boardCells, unreservedCells, occupiedCells;
    MutexSet<NumberedCell> cellMutexes;
    MutexSet<Block> blockMutexes;
    uint32_t changes = 0;
};

}
