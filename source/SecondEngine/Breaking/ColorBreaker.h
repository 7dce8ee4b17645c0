#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class FinalizeMechanic;

// The special that removes all blocks of one colour: that of the piece it was swapped with, or a random one when the
// special breaks by itself. Each block is first charged for a while, and then removed without a hit, so neither its
// neighbours nor other specials react.
class ColorBreaker final : public Mechanic, public IInitialSetup {
public:
    OrderedEvent<Block::Combo> onValidCombo;
    // Raised when the charging of a block begins: the place where the special was set off, the vector from there to the
    // block, and the block's colour.
    OrderedEvent<Vector3, Vector3, int32_t> onValidBreakBlock;
    // Raised when a charged block breaks, for rules that count blocks.
    OrderedEvent<Block> onBlockBreak;

    Fix64 ChargeDuration() const { return MsToSec(chargeDuration); }
    Fix64 ChargeBreakDuration() const { return MsToSec(chargeBreakDuration); }

    void InitialSetup() override;
    void OnCombo(const Block::Combo &blockCombo);
    void OnBreakBlock(const Block &block);
    // After `delay` seconds, begins to remove all blocks of this colour, except those that are locked or protected by
    // their cell.
    void ScheduleChargeBreaks(const Vector3 &origin, int32_t color, Fix64 delay);
    // The colour of the piece that the special was swapped with.
    int32_t ComboColor(const Block &block0, const Block &block1) const;
    int32_t RandomColor();
    int32_t NoColor() const { return colorTrait ? colorTrait->DefaultValue() : 0; }

    static void Describe(TypeDescription<ColorBreaker> type);

private:
    bool IsFree(const Block &block) const;
    SteppedTask Charge(Block block, Vector3 origin, int32_t color);

    // The rule that knows the colours of the level.
    Ref<FinalizeMechanic> finalizeMechanic;
    // The combo that sets this special off. The special is the combo's block0.
    Ref<MatchCombo> combo;
    Ref<Trait> colorTrait, suppressBreaker;
    // A charged block gets suppressBreak, which hides its own break effect. Specials, the blocks with the trait
    // `breaker`, don't get it.
    Ref<Trait> breaker, suppressBreak;
    // The messages to a block's view: charging begins, and charging ends.
    Ref<Trait> rainbowChargeBlock, rainbowChargeBreakBlock;
    // The traits that each block gets as soon as the special begins to remove it.
    TraitSet additionalBreakTraitSet;
    // Blocks on cells that pass this filter stay.
    TraitFilter cellTraitsCheck;
    // In milliseconds.
    int32_t chargeDuration = 0, chargeBreakDuration = 0;
};

}
