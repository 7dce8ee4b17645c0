#pragma once

#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/MutexSet.h"

namespace PuzzleGame {

// Cells with blocks on them: a board, or something smaller, such as what a container holds. For rules that work on
// both.
class ISimulatorState {
public:
    virtual ~ISimulatorState() = default;

    virtual bool CanReserve(const Vector3Int &cell) const = 0;
    virtual bool TileExists(const Vector3Int &cell) const = 0;
    virtual void AddBlock(const Block &block) = 0;
    virtual void RemoveBlock(const Block &block) = 0;
    // The block on the cell, or none.
    virtual Block GetBlock(const Vector3Int &cell) const = 0;

    virtual bool IsLocked(const Vector3Int &cell) const = 0;
    virtual bool TryLock(const Vector3Int &cell, Locker owner) = 0;
    virtual void Unlock(const Vector3Int &cell, Locker owner) = 0;
    virtual bool IsLocked(const Block &block) const = 0;
    virtual bool TryLock(const Block &block, Locker owner) = 0;
    virtual void Unlock(const Block &block, Locker owner) = 0;
};

}
