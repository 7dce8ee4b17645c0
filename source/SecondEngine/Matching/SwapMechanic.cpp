/*
 * Carries out swaps of two blocks and moves into empty cells as tasks that span several steps.
 * Each task takes its locks, tells the view how long the motion lasts, waits for that time, and
 * then changes the board at once. Until then the board still has the blocks in their old cells.
 * The locks are released before the closing event, so its handlers find the blocks and cells free
 * of them. A refusal takes no locks and leaves the board as it is.
 */
#include "SecondEngine/Matching/SwapMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/SimulatorExtensions.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void SwapMechanic::Describe(TypeDescription<SwapMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&SwapMechanic::failSwapUpParameter, &SwapMechanic::failSwapDownParameter,
                &SwapMechanic::failSwapLeftParameter, &SwapMechanic::failSwapRightParameter,
                &SwapMechanic::movableTrait, &SwapMechanic::bounce, &SwapMechanic::viewDuration, &SwapMechanic::swapped,
                &SwapMechanic::onSwapApply, &SwapMechanic::onSwapFailApply>()
        .Mark(Handlers<&SwapMechanic::Swap, &SwapMechanic::FailSwap>());
}
DESCRIBED_TYPE(SwapMechanic, "PuzzleGame.SwapMechanic")

void MoveToEmptyMechanic::Describe(TypeDescription<MoveToEmptyMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&MoveToEmptyMechanic::failSwapUpParameter, &MoveToEmptyMechanic::failSwapDownParameter,
                &MoveToEmptyMechanic::failSwapLeftParameter, &MoveToEmptyMechanic::failSwapRightParameter,
                &MoveToEmptyMechanic::movableTrait, &MoveToEmptyMechanic::bounce, &MoveToEmptyMechanic::viewDuration,
                &MoveToEmptyMechanic::moved, &MoveToEmptyMechanic::onMoveApply, &MoveToEmptyMechanic::onMoveFailApply>()
        .Mark(Handlers<&MoveToEmptyMechanic::MoveToEmpty, &MoveToEmptyMechanic::FailMove>());
}
DESCRIBED_TYPE(MoveToEmptyMechanic, "PuzzleGame.MoveToEmptyMechanic")

// --- Swapping two blocks ---

void SwapMechanic::Swap(const Block::Pair &pair) { Simulator().Scheduler().StartImmediate(Run(pair)); }

SteppedTask SwapMechanic::Run(Block::Pair pair) {
    BoardSimulator &simulator = Simulator();
    const std::array cells{pair.block0.Cell(), pair.block1.Cell()};
    // The locks come before onSwapApply, so the view doesn't start to show a swap that can't be
    // carried out.
    if (!BoardSimulatorExtensions::TryLockCellsAndBlocks(simulator, cells, this))
        throw InvalidOperationError("Lock failed");
    onSwapApply.Invoke(ViewDuration(), pair);
    co_await WaitFor(ViewDuration());
    BoardSimulatorExtensions::ExchangeBlocks(simulator, pair);
    // After the exchange each block reports the other's former cell, so the loop still frees both
    // cells. If block0 came from (2,3) and block1 from (3,3), the first round unlocks (3,3) and
    // the second (2,3).
    for (const Block &block : {pair.block0, pair.block1}) {
        simulator.Unlock(block.Cell(), this);
        simulator.Unlock(block, this);
    }
    swapped.Invoke(pair);
}

// With bounce off, one block that can't move is enough to keep the refusal from being shown.
void SwapMechanic::FailSwap(const Block::Pair &pair) {
    if (bounce || (pair.block0.GetTraitBool(movableTrait) && pair.block1.GetTraitBool(movableTrait)))
        onSwapFailApply.Invoke(ViewDuration(), pair);
}

// --- Moving to empty cells ---

void MoveToEmptyMechanic::MoveToEmpty(const Block &block, const Vector3Int &cell) {
    Simulator().Scheduler().StartImmediate(Run(block, cell));
}

SteppedTask MoveToEmptyMechanic::Run(Block block, Vector3Int target) {
    BoardSimulator &simulator = Simulator();
    // Kept from the start, because block.Cell() gives the target by the time the source is
    // unlocked.
    const Vector3Int source = block.Cell();
    const std::array cells{source};
    // The target is tested first, so a target that is already locked ends the task before the
    // source and its block are locked.
    if (simulator.IsLocked(target) || !BoardSimulatorExtensions::TryLockCellsAndBlocks(simulator, cells, this))
        throw InvalidOperationError("Lock failed");
    // The target has no block to lock, so it is locked on its own. This marks it as taken during
    // the wait, while it still looks empty.
    simulator.TryLock(target, this);
    onMoveApply.Invoke(ViewDuration(), block, target);
    co_await WaitFor(ViewDuration());
    // The block leaves the board while it still reports the source cell, and joins it again once
    // its position lies in the target.
    simulator.RemoveBlock(block);
    block.SetPosition(BoardSimulator::GetCellCenter(target));
    simulator.AddBlock(block);
    simulator.Unlock(source, this);
    simulator.Unlock(block, this);
    simulator.Unlock(target, this);
    moved.Invoke(block, target);
}

void MoveToEmptyMechanic::FailMove(const Block &block, const Vector3Int &cell) {
    // Unlike in SwapMechanic::FailSwap, nothing at all is shown with bounce off, even for a
    // movable block.
    if (!bounce)
        return;
    AnimateFailMove(block, cell);
    if (block.GetTraitBool(movableTrait))
        onMoveFailApply.Invoke(ViewDuration(), block, cell);
}

void MoveToEmptyMechanic::AnimateFailMove(const Block &block, const Vector3Int &cell) const {
    const Vector3Int from = block.Cell();
    // A horizontal difference wins over a vertical one: from (4,4), the cell (3,5) sends the left
    // message. Up is what remains, so it would also be sent for the block's own cell.
    if (block.TraitEquals(movableTrait, 1))
        block.RaiseParameter(cell.x < from.x   ? failSwapLeftParameter
                             : cell.x > from.x ? failSwapRightParameter
                             : cell.y < from.y ? failSwapDownParameter
                                               : failSwapUpParameter);
}

}
