/*
 * Lets the player choose two cells by tapping and then exchanges their blocks. Apply runs once for
 * each tap: the first swappable cell is kept in localInputCells, another tap on it gives it up,
 * and a tap on a different cell starts Run. Run locks both cells and blocks, waits for the delay
 * that the pattern asks for, and then exchanges the blocks and unlocks them.
 */
#include "SecondEngine/Matching/SwapBoosterMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/SimulatorExtensions.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void SwapBoosterMechanic::Describe(TypeDescription<SwapBoosterMechanic> type) {
    type.Base<BoosterMechanic>()
        .Fields<&SwapBoosterMechanic::movable, &SwapBoosterMechanic::passThrough, &SwapBoosterMechanic::onTap,
                &SwapBoosterMechanic::onUntap, &SwapBoosterMechanic::onBlockSwapped>()
        .Mark(Handlers<&SwapBoosterMechanic::Cancel>());
}
DESCRIBED_TYPE(SwapBoosterMechanic, "PuzzleGame.SwapBoosterMechanic")

void SwapBoosterMechanic::InitialSetup() {
    FindRule(passThrough);
    localInputCells.clear();
}

// An empty cell fails the first test, so the later ones can rely on a block. While passThrough is
// null, the last condition refuses nothing.
bool SwapBoosterMechanic::CanSwap(const Vector3Int &cell) const {
    const BoardSimulator &simulator = Simulator();
    const Block block = simulator.GetBlock(cell);
    // The block must not be moving, or it would leave the cell before the exchange.
    return block && !simulator.IsLocked(cell) && !simulator.IsLocked(block) && !simulator.IsMoving(block) &&
           block.GetTraitBool(movable) && !(passThrough && passThrough->AnyPassThrough(cell, false));
}

void SwapBoosterMechanic::Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) {
    const Vector3Int cell = inputCell;
    if (!CanSwap(cell))
        return;
    // This must come before the pair is formed, or a second tap on the same cell would pair a
    // block with itself.
    if (const auto selected = std::ranges::find(localInputCells, cell); selected != localInputCells.end()) {
        localInputCells.erase(selected);
        onUntap.Invoke(cell);
        return;
    }
    // The first block may have fallen or broken since it was chosen. Then this cell becomes the first one.
    if (!localInputCells.empty() && !CanSwap(localInputCells.front()))
        Cancel();
    if (localInputCells.empty()) {
        localInputCells.push_back(cell);
        onTap.Invoke(cell);
        return;
    }
    // The list holds just the first cell here. It is cleared without onUntap, because the choice
    // was used and not given up.
    const Block::Pair pair{Simulator().GetBlock(localInputCells.front()), Simulator().GetBlock(cell)};
    localInputCells.clear();
    Simulator().Scheduler().StartImmediate(Run(pair, pattern));
}

void SwapBoosterMechanic::Cancel() {
    // The list is emptied before the first event goes out, so a handler that calls Apply or Cancel
    // can't disturb this loop.
    for (const Vector3Int &cell : std::exchange(localInputCells, {}))
        onUntap.Invoke(cell);
}

// Takes the pair and the pattern by value, because the task goes on after Apply has returned and
// its references may be gone.
SteppedTask SwapBoosterMechanic::Run(Block::Pair pair, Ref<BreakerPattern> pattern) {
    BoardSimulator &simulator = Simulator();
    const std::vector<Vector3Int> cells{pair.block0.Cell(), pair.block1.Cell()};
    if (!BoardSimulatorExtensions::TryLockCellsAndBlocks(simulator, cells, this))
        throw InvalidOperationError("Lock failed");
    onApply.Invoke(cells, pattern);
    co_await WaitFor(pattern->PreStageDelay(0));
    BoardSimulatorExtensions::ExchangeBlocks(simulator, pair);
    BoardSimulatorExtensions::UnLockCellsAndBlocks(simulator, cells, this);
    // The cells are read anew after the exchange, so the event comes first for pair.block1, which
    // now lies in the first cell.
    for (const Vector3Int &cell : cells)
        onBlockSwapped.Invoke(simulator.GetBlock(cell));
}

}
