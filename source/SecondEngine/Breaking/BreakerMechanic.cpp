/*
 * Translates broken specials and combos into events that request hits. BreakerMechanic and
 * ComboShapeBreaker look up a pattern and raise it at once, while EverythingBreaker only notes the
 * combo and sends its wave on the next Tick. The wave's timing comes from each cell's distance to
 * the stored origin.
 */
#include "SecondEngine/Breaking/BreakerMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchCombo.h"

#include <cmath>

namespace PuzzleGame {

// --- Single specials ---

void BreakerMechanic::Describe(TypeDescription<BreakerMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&BreakerMechanic::suppressBreaker, &BreakerMechanic::breakRequirements, &BreakerMechanic::breakPattern,
                &BreakerMechanic::breakerPatterns, &BreakerMechanic::onBreakerBreak>()
        .Mark(Handlers<&BreakerMechanic::OnBreak>());
}
DESCRIBED_TYPE(BreakerMechanic, "PuzzleGame.BreakerMechanic")

void BreakerMechanic::OnBreak(const Block &block) {
    const auto pattern = breakerPatterns.find(block.Definition());
    // Blocks without a pattern, which includes ordinary ones, end here. A suppressed special
    // doesn't raise onBreakerBreak either.
    if (pattern == breakerPatterns.end() || block.GetTraitBool(suppressBreaker))
        return;
    onBreakerBreak.Invoke(block);
    breakPattern.Invoke(block.Cell(), pattern->second, breakRequirements);
}

// --- Combos of two specials ---

void ComboShapeBreaker::Describe(TypeDescription<ComboShapeBreaker> type) {
    type.Base<Mechanic>().Fields<&ComboShapeBreaker::breakPattern, &ComboShapeBreaker::comboToPattern>().Mark(
        Handlers<&ComboShapeBreaker::OnCombo>());
}
DESCRIBED_TYPE(ComboShapeBreaker, "PuzzleGame.ComboShapeBreaker")

void ComboShapeBreaker::OnCombo(const Block::Combo &combo) {
    // The pattern is centred on the combo's first block; a combo without an entry is ignored.
    if (const auto pattern = comboToPattern.find(combo.combo); pattern != comboToPattern.end())
        breakPattern.Invoke(combo.block0.Cell(), pattern->second);
}

void EverythingBreaker::Describe(TypeDescription<EverythingBreaker> type) {
    type.Base<Mechanic>()
        .Fields<&EverythingBreaker::combo, &EverythingBreaker::tryBreakAt, &EverythingBreaker::delayMSPerCell,
                &EverythingBreaker::initialDelayMS, &EverythingBreaker::center, &EverythingBreaker::allowBreakAnim,
                &EverythingBreaker::suppressBreakTrait>()
        .Mark(Handlers<&EverythingBreaker::OnCombo>());
}
DESCRIBED_TYPE(EverythingBreaker, "PuzzleGame.EverythingBreaker")

void EverythingBreaker::OnCombo(const Block::Combo &blockCombo) {
    if (blockCombo.combo != combo)
        return;
    originCell = blockCombo.block0.Cell();
    if (center) {
        const Vector3 middle = BoardBounds().LocalCenter();
        // The casts cut off fractions, so a middle of 3.5 becomes cell 3.
        originCell = {int32_t(middle.x), int32_t(middle.y), int32_t(middle.z)};
    }
    if (allowBreakAnim) {
        blockCombo.block0.SetTrait(suppressBreakTrait, 0);
        blockCombo.block1.SetTrait(suppressBreakTrait, 0);
    }
    // Only a flag, so several matching combos before the next Tick give a single wave, which
    // starts from the last one's origin.
    breakAll = true;
}

Fix64 EverythingBreaker::DistanceDelay(const Vector3Int &cell) const {
    const Vector3Int way = cell - originCell;
    // A square root is rounded correctly on every machine, so all machines get the same result.
    const Fix64 distance = Fix64::FromFloat(std::sqrt(double(way.x * way.x + way.y * way.y + way.z * way.z)));
    // With 100 ms per cell and an initial 200 ms, a cell that is 3 across and 4 up from the origin
    // has distance 5 and is hit after 0.5 + 0.2 = 0.7 seconds.
    return distance * Fix64(delayMSPerCell) / Fix64(1000) + MsToSec(initialDelayMS);
}

void EverythingBreaker::Tick(const PuzzleGame::Tick &) {
    // Resets the flag before raising events, so a combo that a handler reports during the wave
    // isn't lost but starts another on a later Tick.
    if (!std::exchange(breakAll, false))
        return;
    for (const Vector3Int &cell : Simulator().Cells())
        tryBreakAt.Invoke(cell, DistanceDelay(cell));
}

}
