#pragma once

#include "SecondEngine/Core/Block.h"
#include "SecondEngine/Core/MutexSet.h"

namespace PuzzleGame {

// A set of cells with blocks on them, as far as rules need it that also work on something smaller than a board: what a
// container holds.
class ISimulatorState {
public:
    virtual ~ISimulatorState() = default;

    virtual bool CanReserve(const Vector3Int &cell) const = 0;
    virtual bool TileExists(const Vector3Int &cell) const = 0;
    virtual void AddBlock(const Block &block) = 0;
    virtual void RemoveBlock(const Block &block) = 0;
    // Or none.
    virtual Block GetBlock(const Vector3Int &cell) const = 0;

    virtual bool IsLocked(const Vector3Int &cell) const = 0;
    virtual bool TryLock(const Vector3Int &cell, Locker owner) = 0;
    virtual void Unlock(const Vector3Int &cell, Locker owner) = 0;
    virtual bool IsLocked(const Block &block) const = 0;
    virtual bool TryLock(const Block &block, Locker owner) = 0;
    virtual void Unlock(const Block &block, Locker owner) = 0;
};

}
