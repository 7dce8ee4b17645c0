/*
 * Locks groups of cells with their blocks, exchanges blocks, collects cells and counts live
 * blocks. The two counting components learn of blocks through their handlers.
 * CountSimulatorComponent also subscribes to the break of each block it is given, to count it down
 * again. LiveStats counts the whole board once in its final setup, and from then on follows single
 * additions and removals.
 */
#include "SecondEngine/Core/SimulatorExtensions.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

// --- Locks ---

bool BoardSimulatorExtensions::CanLockCellsAndBlocks(const BoardSimulator &simulator,
                                                     std::span<const Vector3Int> cells) {
    // An empty list of cells passes, because all_of is true for an empty range.
    return std::ranges::all_of(cells, [&](const Vector3Int &cell) {
        const Block block = simulator.GetBlock(cell);
        return !simulator.IsLocked(cell) && block && !simulator.IsLocked(block);
    });
}

bool BoardSimulatorExtensions::TryLockCellsAndBlocks(BoardSimulator &simulator, std::span<const Vector3Int> cells,
                                                     Locker locker) {
    if (!CanLockCellsAndBlocks(simulator, cells))
        return false;
    // The check above looks at each cell alone, so it can't see one that comes twice, and locking
    // can still fail here. With cells {a, b, a}, the third round fails, first(2) unlocks a and b,
    // and then the error is thrown.
    for (size_t i = 0; i < cells.size(); ++i) {
        if (simulator.TryLock(cells[i], locker)) {
            if (simulator.TryLock(simulator.GetBlock(cells[i]), locker))
                continue;
            // At this index only the cell was locked. first(i) leaves this index out, so the cell
            // has to be unlocked separately.
            simulator.Unlock(cells[i], locker);
        }
        UnLockCellsAndBlocks(simulator, cells.first(i), locker);
        throw InvalidOperationError("Could not lock cell and block at " + ToText(cells[i]));
    }
    return true;
}

void BoardSimulatorExtensions::UnLockCellsAndBlocks(BoardSimulator &simulator, std::span<const Vector3Int> cells,
                                                    Locker locker) {
    for (const Vector3Int &cell : cells) {
        simulator.Unlock(cell, locker);
        // The block is looked up anew, so it must still be on the cell on which it was locked.
        simulator.Unlock(simulator.GetBlock(cell), locker);
    }
}

void BoardSimulatorExtensions::ExchangeBlocks(BoardSimulator &simulator, const Block::Pair &pair) {
    const auto [block0, block1] = pair;
    const Vector3Int cell0 = block0.Cell(), cell1 = block1.Cell();
    // Both blocks come off the board before either position changes, so neither is added to a cell
    // that the other one still holds.
    simulator.RemoveBlock(block0);
    simulator.RemoveBlock(block1);
    block0.SetPosition(BoardSimulator::GetCellCenter(cell1));
    block1.SetPosition(BoardSimulator::GetCellCenter(cell0));
    simulator.AddBlock(block0);
    simulator.AddBlock(block1);
}

// --- Cells ---

void BoardSimulatorExtensions::AppendCellsToList(const BoardSimulator &simulator, const Vector3Int &origin,
                                                 const Shape &shape, std::vector<Vector3Int> &cells) {
    Shape::DepthFirstEnumerator walk;
    walk.Reset(origin, shape, simulator.BoardSpace());
    while (walk.MoveNext())
        cells.push_back(walk.Current());
}

void BoardSimulatorExtensions::AppendCellsToList(const BoardSimulator &simulator, const Vector3Int &origin,
                                                 const BreakerPattern &pattern, std::vector<Vector3Int> &cells) {
    // Nothing removes duplicates: a cell that lies in two stages is added twice. Cells that were
    // already in the list stay there.
    for (const Ref<ShapeDefinition> &stage : pattern.stages)
        AppendCellsToList(simulator, origin, stage->shape, cells);
}

Vector3Int BoardSimulatorExtensions::FindBoundEdge(const BoardSimulator &simulator, const Vector3Int &origin,
                                                   const Vector3Int &direction) {
    Vector3Int last = origin;
    // With a zero direction the loop below would never leave the bounds.
    if (direction == Vector3Int::Zero)
        return last;
    const BoardSpace &space = simulator.BoardSpace();
    // Holes don't end the walk, only the bounds do. If x runs from 0 to 5 and the space lacks 2
    // and 5, a walk from 0 in the direction of x passes 2, remembers 4 and returns it. An origin
    // outside the bounds is returned as it is.
    for (Vector3Int cell = origin; space.BoardBounds().Contains(cell); cell = cell + direction) {
        if (space.Contains(cell))
            last = cell;
    }
    return last;
}

// --- Counters ---

void CountSimulatorComponent::Describe(TypeDescription<CountSimulatorComponent> type) {
    type.Base<SimulatedComponent>().Fields<&CountSimulatorComponent::blockMaxCountDict>().Mark(
        Handlers<&CountSimulatorComponent::AddBlock>());
}
DESCRIBED_TYPE(CountSimulatorComponent, "PuzzleGame.CountSimulatorComponent")

void CountSimulatorComponent::BlockCounter::Describe(TypeDescription<BlockCounter> type) {
    type.Fields<&BlockCounter::definition, &BlockCounter::maxCount>();
}

void CountSimulatorComponent::InitialSetup() {
    for (BlockCounter &counter : blockMaxCountDict)
        counter.count = 0;
    blockMutexes.Initialize();
}

bool CountSimulatorComponent::CanAdd(const Ref<BlockDefinition> &definition) const {
    const auto counter = std::ranges::find(blockMaxCountDict, definition, &BlockCounter::definition);
    // A kind without a counter has no limit. With a maxCount of 3, a count of 2 still allows a
    // block and a count of 3 doesn't. Nothing is reserved here; the count rises only in AddBlock.
    return counter == blockMaxCountDict.end() || counter->count < counter->maxCount;
}

std::vector<CountSimulatorComponent::BlockCounter>::iterator CountSimulatorComponent::CounterOf(const Block &block) {
    return std::ranges::find(blockMaxCountDict, block.Definition(), &BlockCounter::definition);
}

void CountSimulatorComponent::AddBlock(const Block &block) {
    if (const auto counter = CounterOf(block); counter != blockMaxCountDict.end())
        ++counter->count;
    // This is done for kinds without a counter too; RemoveBlock looks for the counter again and
    // ignores them.
    block.OnBreak().AddOnce(Delegate(this, &CountSimulatorComponent::RemoveBlock));
}

void CountSimulatorComponent::RemoveBlock(const Block &block, Fix64) {
    if (const auto counter = CounterOf(block); counter != blockMaxCountDict.end())
        --counter->count;
}

// --- Colours ---

void LiveStats::Describe(TypeDescription<LiveStats> type) {
    type.Base<SimulatedComponent>().Fields<&LiveStats::color, &LiveStats::numColors>().Mark(
        Handlers<&LiveStats::OnBlockAdded, &LiveStats::OnBlockRemoved>());
}
DESCRIBED_TYPE(LiveStats, "PuzzleGame.LiveStats")

void LiveStats::InitialSetup() {
    // Until FinalSetup has counted the whole board, the handlers must ignore blocks, or those
    // added during the load would count twice.
    setup = false;
    // A negative numColors gives an empty table; cast directly to size_t, it would become a huge
    // length.
    colorCounts.assign(size_t(std::max(numColors, 0)), 0);
}

void LiveStats::FinalSetup() {
    for (const Block &block : Simulator().Blocks())
        IncrementColor(block, 1);
    setup = true;
}

void LiveStats::OnBlockAdded(const Block &block) {
    if (setup)
        IncrementColor(block, 1);
}

void LiveStats::OnBlockRemoved(const Block &block) {
    if (setup)
        IncrementColor(block, -1);
}

void LiveStats::IncrementColor(const Block &block, int32_t amount) {
    int32_t value;
    // Values outside the table are ignored, such as 6 when numColors is 6. The colour is read at
    // the time of the call, so when a counted block changes its colour, the counts stay right only
    // if it is taken out with -1 before the change and added with 1 after it.
    if (block.TryGetNonDefaultTraitValue(color, value) && value >= 0 && value < int32_t(colorCounts.size()))
        colorCounts[size_t(value)] += amount;
}

}
