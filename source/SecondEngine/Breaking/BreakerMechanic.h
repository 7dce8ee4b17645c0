#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// What specials do. Each rule here only asks for hits; the break mechanic is wired to them.

// A special that breaks takes the cells of its pattern with it.
class BreakerMechanic final : public Mechanic {
public:
    OrderedEvent<Block> onBreakerBreak;
    ActiveEvent<Vector3Int, Ref<BreakerPattern>, TraitFilter> breakPattern;

    void OnBreak(const Block &block);

    static void Describe(TypeDescription<BreakerMechanic> type);

private:
    // A block with it does nothing more.
    Ref<Trait> suppressBreaker;
    TraitFilter breakRequirements;
    AssetMap<BlockDefinition, Ref<BreakerPattern>> breakerPatterns;
};

// Two specials that break a pattern together.
class ComboShapeBreaker final : public Mechanic {
public:
    OrderedEvent<Vector3Int, Ref<BreakerPattern>> breakPattern;

    void OnCombo(const Block::Combo &combo);

    static void Describe(TypeDescription<ComboShapeBreaker> type);

private:
    AssetMap<MatchCombo, Ref<BreakerPattern>> comboToPattern;
};

// Two specials that hit the whole board, like a wave.
class EverythingBreaker final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // A cell, and after how many seconds.
    OrderedEvent<Vector3Int, Fix64> tryBreakAt;

    void InitialSetup() override { breakAll = false; }
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnCombo(const Block::Combo &blockCombo);
    // Longer the farther it is.
    Fix64 DistanceDelay(const Vector3Int &cell) const;

    static void Describe(TypeDescription<EverythingBreaker> type);

private:
    Ref<MatchCombo> combo;
    int32_t delayMSPerCell = 100;
    int32_t initialDelayMS = 0;
    // The wave begins in the middle of the board, not at the combo.
    bool center = false;
    // The two specials show how they break after all.
    bool allowBreakAnim = false;
    Ref<Trait> suppressBreakTrait;

    bool breakAll = false;
    Vector3Int originCell;
};

}
