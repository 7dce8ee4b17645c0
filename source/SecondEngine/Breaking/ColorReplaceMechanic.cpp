/*
 * Answers a combo with the rainbow special by turning the blocks of one colour into other specials
 * and asking for a hit on each. OnCombo picks the definitions, the colour and the delay,
 * ScheduleReplaces schedules one Replace task per matching block at staggered times, and Replace
 * locks its block, waits, swaps it and waits again before the hit. The board can change in
 * between, so a block is checked when it is scheduled, when its task starts and after the first
 * wait. InitialSetup has to run first, since it derives the delays in seconds.
 */
#include "SecondEngine/Breaking/ColorReplaceMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/SimulatorExtensions.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchCombo.h"

namespace PuzzleGame {

void ColorReplaceMechanic::Describe(TypeDescription<ColorReplaceMechanic> type) {
    using Self = ColorReplaceMechanic;
    // The delays in seconds aren't listed here, because InitialSetup computes them from the ms
    // fields.
    type.Base<Mechanic>()
        .Fields<&Self::liveStats, &Self::msBreakDelay, &Self::msMorphDelay, &Self::msTappableMorphDelay,
                &Self::msDelayPerBlock, &Self::rainbowBlockDefinition, &Self::tappableRainbowBlockDefinition,
                &Self::colorTrait, &Self::inheritsColorTrait, &Self::spawnerCell, &Self::morphIn,
                &Self::rainbowFireworks, &Self::tappable, &Self::suppressBreak, &Self::comboToReplacementBlockDefs,
                &Self::tryBreakAt, &Self::spawn, &Self::forceBreak, &Self::onValidReplaceBlock>()
        .Mark(Handlers<&Self::OnCombo>());
}
DESCRIBED_TYPE(ColorReplaceMechanic, "PuzzleGame.ColorReplaceMechanic")

void ColorReplaceMechanic::InitialSetup() {
    FindRule(liveStats);
    breakDelay = MsToSec(msBreakDelay);
    morphDelay = MsToSec(msMorphDelay);
    tappableMorphDelay = MsToSec(msTappableMorphDelay);
    delayPerBlock = MsToSec(msDelayPerBlock);
}

void ColorReplaceMechanic::OnCombo(const Block::Combo &blockCombo) {
    const auto replacements = comboToReplacementBlockDefs.find(blockCombo.combo);
    if (replacements == comboToReplacementBlockDefs.end())
        return;
    const Ref<BlockDefinition> &first = blockCombo.block0.Definition();
    // Only block0 is compared. If it is neither kind of rainbow block, block1 is taken to be the
    // rainbow one.
    const bool isRainbowFirst = first == rainbowBlockDefinition || first == tappableRainbowBlockDefinition;
    const Block &rainbow = isRainbowFirst ? blockCombo.block0 : blockCombo.block1;
    const Block &source = isRainbowFirst ? blockCombo.block1 : blockCombo.block0;
    if (rainbow.GetTraitBool(tappable))
        rainbow.SetTrait(suppressBreak, 0);
    int32_t color;
    // A source that has only the default value of colorTrait names no colour, so one is drawn
    // instead.
    if (!source.TryGetNonDefaultTraitValue(colorTrait, color))
        color = RandomColor();
    // The cells become float vectors before they are halved, so nothing is rounded: cells (2, 3,
    // 0) and (3, 3, 0) give (2.5, 3, 0).
    const Vector3 middle = Vector3(blockCombo.block0.Cell()) * 0.5f + Vector3(blockCombo.block1.Cell()) * 0.5f;
    ScheduleReplaces(source, color, replacements->second,
                     source.GetTraitBool(tappable) ? tappableMorphDelay : morphDelay, middle);
}

int32_t ColorReplaceMechanic::RandomColor() {
    const std::vector<int32_t> &counts = liveStats->ColorCounts();
    const int32_t limit = int32_t(counts.size());
    int32_t color = limit > 0 ? Simulator().Randomizer().CreateInt(0, limit) : 0;
    // The steps grow (0, 1, 2 ...), so some colours may be skipped, and a colour that is on the board isn't always
    // found.
    for (int32_t i = 0; i < limit; ++i) {
        // With four colours and a start of 1, the indices tried are 1, 2, 0 and 3.
        color = (color + i) % limit;
        if (counts[size_t(color)] > 0)
            return color;
    }
    return 0;
}

bool ColorReplaceMechanic::IsFree(const Block &block) const {
    const BoardSimulator &simulator = Simulator();
    return simulator.Contains(block) && !simulator.IsLocked(block.Cell()) && !simulator.IsLocked(block) &&
           !simulator.IsCellTraitBool(block.Cell(), spawnerCell);
}

void ColorReplaceMechanic::ScheduleReplaces(const Block &sourceBlock, int32_t color,
                                            const Definitions &replacementBlockDefs, Fix64 comboMorphDelay,
                                            const Vector3 &origin) {
    Fix64 delay;
    for (const Block &block : Simulator().Blocks()) {
        if (block == sourceBlock || !block.TraitEquals(colorTrait, color) || !IsFree(block))
            continue;
        Simulator().Scheduler().Schedule(Replace(block, &replacementBlockDefs, comboMorphDelay, origin, color), delay);
        // Only scheduled blocks move the delay on, so skipped ones leave no gap. With 0.1 seconds
        // per block, the tasks start after 0, 0.1 and 0.2 seconds.
        delay += delayPerBlock;
    }
}

Block ColorReplaceMechanic::CreateReplacement(const BlockDefinition &definition, const Vector3Int &cell,
                                              int32_t color) const {
    const Block block = definition.CreateBlock(cell);
    block.SetTraits(definition.traits);
    // This has to follow SetTraits, so that the inherited colour is set on top of the traits of
    // the definition.
    if (definition.traits.GetValue(inheritsColorTrait) == 1)
        block.SetTrait(colorTrait, color);
    block.SetTrait(rainbowFireworks, 1);
    return block;
}

SteppedTask ColorReplaceMechanic::Replace(Block block, const Definitions *definitions, Fix64 delay, Vector3 origin,
                                          int32_t color) {
    BoardSimulator &simulator = Simulator();
    // Time may have passed since the block was scheduled, so it is checked again. If it can't be
    // locked, it stays as it is.
    if (!IsFree(block) || !simulator.TryLock(block, this))
        co_return;
    onValidReplaceBlock.Invoke(origin, Vector3(block.Cell()) - origin, color);
    if (delay > Fix64())
        co_await WaitFor(delay);

    // The lock doesn't rule out that the block left the board during the wait. It must be released
    // on this path too.
    if (!simulator.Contains(block)) {
        simulator.Unlock(block, this);
        co_return;
    }
    const int32_t index = simulator.Randomizer().CreateInt(0, int32_t(definitions->size()));
    simulator.Unlock(block, this);
    // The replacement is made before forceBreak, while the old block still supplies the cell and
    // the colour.
    const Block replacement =
        CreateReplacement(*(*definitions)[size_t(index)], block.Cell(), block.GetTraitValue(colorTrait));
    forceBreak.Invoke(block);
    // Lets go of the old block, so that the task doesn't hold it during the wait below.
    block = nullptr;
    spawn.Invoke(replacement);
    replacement.RaiseParameter(morphIn);
    if (breakDelay > Fix64())
        co_await WaitFor(breakDelay);
    // The cell is read after the wait, so the hit goes to where the replacement is by then.
    tryBreakAt.Invoke(replacement.Cell());
}

}
