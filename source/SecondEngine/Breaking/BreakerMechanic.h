#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// The rules below are for specials. They break no blocks themselves, but raise events that are wired to the break
// mechanic.

// When a special breaks, hits all cells of its pattern.
class BreakerMechanic final : public Mechanic {
public:
    OrderedEvent<Block> onBreakerBreak;
    ActiveEvent<Vector3Int, Ref<BreakerPattern>, TraitFilter> breakPattern;

    void OnBreak(const Block &block);

    static void Describe(TypeDescription<BreakerMechanic> type);

private:
    // A special with this trait breaks without its effect.
    Ref<Trait> suppressBreaker;
    TraitFilter breakRequirements;
    AssetMap<BlockDefinition, Ref<BreakerPattern>> breakerPatterns;
};

// When two specials are combined, hits all cells of the combo's pattern.
class ComboShapeBreaker final : public Mechanic {
public:
    OrderedEvent<Vector3Int, Ref<BreakerPattern>> breakPattern;

    void OnCombo(const Block::Combo &combo);

    static void Describe(TypeDescription<ComboShapeBreaker> type);

private:
    AssetMap<MatchCombo, Ref<BreakerPattern>> comboToPattern;
};

// When two specials are combined, hits the whole board, like a wave.
class EverythingBreaker final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Asks for a hit on the cell after so many seconds.
    OrderedEvent<Vector3Int, Fix64> tryBreakAt;

    void InitialSetup() override { breakAll = false; }
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnCombo(const Block::Combo &blockCombo);
    // The number of seconds after which the wave reaches the cell.
    Fix64 DistanceDelay(const Vector3Int &cell) const;

    static void Describe(TypeDescription<EverythingBreaker> type);

private:
    Ref<MatchCombo> combo;
    int32_t delayMSPerCell = 100;
    int32_t initialDelayMS = 0;
    // Whether the wave begins in the middle of the board, not at the combo.
    bool center = false;
    // Whether the two specials also show how they break.
    bool allowBreakAnim = false;
    Ref<Trait> suppressBreakTrait;

    bool breakAll = false;
    Vector3Int originCell;
};

}
