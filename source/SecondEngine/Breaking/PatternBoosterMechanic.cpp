/*
 * Applies a booster's pattern at the chosen cell or, when a direction is set, at the board edge
 * found from there. Apply gathers the cells to check and returns without raising an event if none
 * can be broken. Otherwise it raises tryBreakAt, onApply and onTraitBreak, in this order.
 */
#include "SecondEngine/Breaking/PatternBoosterMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/SimulatorExtensions.h"

#include <algorithm>

namespace PuzzleGame {

void PatternBoosterMechanic::Describe(TypeDescription<PatternBoosterMechanic> type) {
    type.Base<BoosterMechanic>()
        .Fields<&PatternBoosterMechanic::tryBreakAt, &PatternBoosterMechanic::onTraitBreak,
                &PatternBoosterMechanic::trait, &PatternBoosterMechanic::delayMilliseconds,
                &PatternBoosterMechanic::directionToOrigin>();
}
DESCRIBED_TYPE(PatternBoosterMechanic, "PuzzleGame.PatternBoosterMechanic")

void PatternBoosterMechanic::InitialSetup() { FindRule(breakMechanic); }

void PatternBoosterMechanic::Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) {
    const bool isLine = directionToOrigin != Vector3Int::Zero;
    const Vector3Int origin =
        isLine ? BoardSimulatorExtensions::FindBoundEdge(Simulator(), inputCell, directionToOrigin) : inputCell;
    // The chosen cell is checked in both cases. If it has no block, the line isn't added and this
    // cell alone decides.
    localInputCells.assign(1, inputCell);
    // A booster for a line works if any block in the line can be broken, so all cells of the line are checked below.
    if (isLine && Simulator().GetBlock(inputCell))
        BoardSimulatorExtensions::AppendCellsToList(Simulator(), origin, *pattern, localInputCells);
    // Without a break mechanic there is no check, and the booster goes ahead.
    if (breakMechanic && std::ranges::none_of(localInputCells, [this](const Vector3Int &cell) {
            return breakMechanic->CanBreakAt(cell);
        }))
        return;
    tryBreakAt.Invoke(origin, pattern);
    // The list is reused: onApply gets just the origin, not the cells that were checked.
    localInputCells.assign(1, origin);
    onApply.Invoke(localInputCells, pattern);
    onTraitBreak.Invoke(trait, delayMilliseconds);
}

}
