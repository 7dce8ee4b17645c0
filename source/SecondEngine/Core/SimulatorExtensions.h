#pragma once

#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {

class BreakerPattern;
class Shape;

// Functions that several rules need.
class BoardSimulatorExtensions {
public:
    // Whether every cell holds a block, and none of them is locked.
    static bool CanLockCellsAndBlocks(const BoardSimulator &simulator, std::span<const Vector3Int> cells);
    // Locks all of these cells and their blocks, or nothing. Throws if a cell or block comes twice.
    static bool TryLockCellsAndBlocks(BoardSimulator &simulator, std::span<const Vector3Int> cells, Locker locker);
    static void UnLockCellsAndBlocks(BoardSimulator &simulator, std::span<const Vector3Int> cells, Locker locker);
    // Puts both blocks on each other's cell at once.
    static void ExchangeBlocks(BoardSimulator &simulator, const Block::Pair &pair);

    // Adds the cells of a shape, or of all stages of a pattern, around the origin.
    static void AppendCellsToList(const BoardSimulator &simulator, const Vector3Int &origin, const Shape &shape,
                                  std::vector<Vector3Int> &cells);
    static void AppendCellsToList(const BoardSimulator &simulator, const Vector3Int &origin,
                                  const BreakerPattern &pattern, std::vector<Vector3Int> &cells);
    // Returns the last cell of the board in this direction, even if there are holes before it.
    static Vector3Int FindBoundEdge(const BoardSimulator &simulator, const Vector3Int &origin,
                                    const Vector3Int &direction);
};

// Counts the blocks of those kinds whose number may be limited. Mechanics can also lock blocks here, to keep each other
// from working on them. The board's own locks are separate.
class CountSimulatorComponent final : public SimulatedComponent, public IInitialSetup {
public:
    void InitialSetup() override;
    bool CanAdd(const Ref<BlockDefinition> &definition) const;
    void AddBlock(const Block &block);
    void RemoveBlock(const Block &block, Fix64 duration);

    bool IsLocked(const Block &block) const { return blockMutexes.IsLocked(block); }
    bool TryLock(const Block &block, Locker owner) { return blockMutexes.TryLock(block, owner); }
    void Unlock(const Block &block, Locker owner) { blockMutexes.Unlock(block, owner); }

    static void Describe(TypeDescription<CountSimulatorComponent> type);

private:
    struct BlockCounter {
        Ref<BlockDefinition> definition;
        int32_t maxCount = 0;
        // How many blocks of this kind live now.
        int32_t count = 0;

        static void Describe(TypeDescription<BlockCounter> type);
    };

    std::vector<BlockCounter>::iterator CounterOf(const Block &block);

    std::vector<BlockCounter> blockMaxCountDict;
    MutexSet<Block> blockMutexes;
};

// How many blocks of each colour are on the board.
class LiveStats final : public SimulatedComponent, public IInitialSetup, public IFinalSetup {
public:
    const std::vector<int32_t> &ColorCounts() const { return colorCounts; }

    void InitialSetup() override;
    void FinalSetup() override;
    void OnBlockAdded(const Block &block);
    void OnBlockRemoved(const Block &block);
    void IncrementColor(const Block &block, int32_t amount);

    static void Describe(TypeDescription<LiveStats> type);

private:
    Ref<Trait> color;
    int32_t numColors = 6;
    std::vector<int32_t> colorCounts;
    bool setup = false;
};

}
