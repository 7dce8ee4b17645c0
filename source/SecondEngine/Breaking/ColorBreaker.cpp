/*
 * Clears free blocks of one colour from the board. A matching combo takes the colour from its
 * partner block, while a special that breaks alone draws a random one. Both lead to
 * ScheduleChargeBreaks, which starts a Charge task per block. Charge locks its block, plays two
 * timed phases and removes it directly, without using hit points.
 */
#include "SecondEngine/Breaking/ColorBreaker.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/FinalizeMechanic.h"
#include "SecondEngine/Matching/MatchCombo.h"

namespace PuzzleGame {

void ColorBreaker::Describe(TypeDescription<ColorBreaker> type) {
    type.Base<Mechanic>()
        .Fields<&ColorBreaker::finalizeMechanic, &ColorBreaker::combo, &ColorBreaker::colorTrait,
                &ColorBreaker::suppressBreaker, &ColorBreaker::breaker, &ColorBreaker::suppressBreak,
                &ColorBreaker::rainbowChargeBlock, &ColorBreaker::rainbowChargeBreakBlock,
                &ColorBreaker::additionalBreakTraitSet, &ColorBreaker::cellTraitsCheck, &ColorBreaker::onValidCombo,
                &ColorBreaker::onValidBreakBlock, &ColorBreaker::onBlockBreak, &ColorBreaker::chargeDuration,
                &ColorBreaker::chargeBreakDuration>()
        .Mark(Handlers<&ColorBreaker::OnCombo, &ColorBreaker::OnBreakBlock>());
}
DESCRIBED_TYPE(ColorBreaker, "PuzzleGame.ColorBreaker")

void ColorBreaker::InitialSetup() { FindRule(finalizeMechanic); }

void ColorBreaker::OnCombo(const Block::Combo &blockCombo) {
    if (!combo || blockCombo.combo != combo)
        return;
    onValidCombo.Invoke(blockCombo);
    // The effect starts halfway between the two blocks: cells (2, 3, 0) and (3, 3, 0) give (2.5,
    // 3, 0).
    const Vector3 middle = (Vector3(blockCombo.block0.Cell()) + Vector3(blockCombo.block1.Cell())) * 0.5f;
    ScheduleChargeBreaks(middle, ComboColor(blockCombo.block0, blockCombo.block1), {});
}

void ColorBreaker::OnBreakBlock(const Block &block) {
    if (combo && block.Definition() == combo->block0 && !block.GetTraitBool(suppressBreaker))
        ScheduleChargeBreaks(Vector3(block.Cell()), RandomColor(), {});
}

int32_t ColorBreaker::ComboColor(const Block &block0, const Block &block1) const {
    // The combo's block0 definition marks the special, so the colour is read from the other block,
    // whichever order they come in.
    return (block0.Definition() == combo->block0 ? block1 : block0).GetTraitValue(colorTrait);
}

int32_t ColorBreaker::RandomColor() {
    // With no colours to draw from, NoColor() makes ScheduleChargeBreaks do nothing.
    if (!finalizeMechanic || finalizeMechanic->Colors().empty())
        return NoColor();
    const std::vector<int32_t> &colors = finalizeMechanic->Colors();
    return colors[size_t(Simulator().Randomizer().CreateInt(0, int32_t(colors.size())))];
}

bool ColorBreaker::IsFree(const Block &block) const {
    const BoardSimulator &simulator = Simulator();
    const TraitSet *cellTraits = simulator.CellTraits(block.Cell());
    // The cell filter works in reverse here: a cell whose traits pass cellTraitsCheck protects its
    // block.
    return simulator.Contains(block) && !simulator.IsLocked(block.Cell()) && !simulator.IsLocked(block) &&
           !(cellTraits && cellTraitsCheck.DidPass(*cellTraits));
}

void ColorBreaker::ScheduleChargeBreaks(const Vector3 &origin, int32_t color, Fix64 delay) {
    // Obstacles have NoColor(), too, and must stay.
    if (color == NoColor())
        return;
    for (const Block &block : Simulator().Blocks()) {
        if (block.TraitEquals(colorTrait, color) && IsFree(block))
            Simulator().Scheduler().Schedule(Charge(block, origin, color), delay);
    }
}

SteppedTask ColorBreaker::Charge(Block block, Vector3 origin, int32_t color) {
    BoardSimulator &simulator = Simulator();
    // Checked again because the block may have been locked or removed since it was scheduled.
    if (!IsFree(block) || !simulator.TryLock(block, this))
        co_return;
    block.SetTraits(additionalBreakTraitSet);
    // Blocks that have the `breaker` trait get 0 here, and the others get 1.
    block.SetTrait(suppressBreak, !block.GetTraitBool(breaker));
    onValidBreakBlock.Invoke(origin, Vector3(block.Cell()) - origin, color);

    block.RaiseParameter(rainbowChargeBlock);
    // A duration of zero or less skips the wait, so the next phase follows at once.
    if (chargeDuration > 0)
        co_await WaitFor(ChargeDuration());
    block.RaiseParameter(rainbowChargeBreakBlock);
    if (chargeBreakDuration > 0)
        co_await WaitFor(ChargeBreakDuration());

    // A rule that ignores locks may have removed the block.
    if (simulator.Contains(block)) {
        // Raised before the removal, while the block is still on the board.
        onBlockBreak.Invoke(block);
        block.Break({});
        simulator.RemoveBlock(block);
    }
    // Runs even if the block has gone, so the lock taken above is released either way.
    simulator.Unlock(block, this);
}

}
