#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class FinalizeMechanic;

// The special that takes all blocks of one colour off the board: that of the piece it was swapped with, or any one when
// it breaks by itself. It charges them first, one task for each. They need no hit, so neither their neighbours nor
// other specials learn of it.
class ColorBreaker final : public Mechanic, public IInitialSetup {
public:
    OrderedEvent<Block::Combo> onValidCombo;
    // A block is charged: from where, how far that is, and the colour.
    OrderedEvent<Vector3, Vector3, int32_t> onValidBreakBlock;
    // A charged block breaks: for whoever counts blocks.
    OrderedEvent<Block> onBlockBreak;

    Fix64 ChargeDuration() const { return MsToSec(chargeDuration); }
    Fix64 ChargeBreakDuration() const { return MsToSec(chargeBreakDuration); }

    void InitialSetup() override;
    void OnCombo(const Block::Combo &blockCombo);
    void OnBreakBlock(const Block &block);
    // All free blocks of the colour, after so many seconds.
    void ScheduleChargeBreaks(const Vector3 &origin, int32_t color, Fix64 delay);
    // That of the other piece.
    int32_t ComboColor(const Block &block0, const Block &block1) const;
    int32_t RandomColor();
    int32_t NoColor() const { return colorTrait ? colorTrait->DefaultValue() : 0; }

    static void Describe(TypeDescription<ColorBreaker> type);

private:
    bool IsFree(const Block &block) const;
    SteppedTask Charge(Block block, Vector3 origin, int32_t color);

    // Knows the colours of the level.
    Ref<FinalizeMechanic> finalizeMechanic;
    // Its first kind is the special.
    Ref<MatchCombo> combo;
    Ref<Trait> colorTrait, suppressBreaker;
    // A charged block that isn't a special itself doesn't show how it breaks.
    Ref<Trait> breaker, suppressBreak;
    // The messages to a block's view when it is charged, and when that ends.
    Ref<Trait> rainbowChargeBlock, rainbowChargeBreakBlock;
    // For all blocks that are charged.
    TraitSet additionalBreakTraitSet;
    // Blocks on cells that pass it stay.
    TraitFilter cellTraitsCheck;
    // In milliseconds.
    int32_t chargeDuration = 0, chargeBreakDuration = 0;
};

}
