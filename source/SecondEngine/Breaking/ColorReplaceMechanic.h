#pragma once

#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class LiveStats;

// The colour special together with another one: all blocks of a colour become that other special, one after the other,
// and go off.
class ColorReplaceMechanic final : public Mechanic, public IInitialSetup {
public:
    using Definitions = std::vector<Ref<BlockDefinition>>;

    // Breaks the new block.
    OrderedEvent<Vector3Int> tryBreakAt;
    // The old block goes, and the new one comes.
    OrderedEvent<Block> forceBreak, spawn;
    // A block is about to be replaced: from where, how far that is, and the colour.
    OrderedEvent<Vector3, Vector3, int32_t> onValidReplaceBlock;

    void InitialSetup() override;
    void OnCombo(const Block::Combo &blockCombo);
    // One that is on the board, or 0.
    int32_t RandomColor();
    // The definitions must live until all is done.
    void ScheduleReplaces(const Block &sourceBlock, int32_t color, const Definitions &replacementBlockDefs,
                          Fix64 comboMorphDelay, const Vector3 &origin);

    static void Describe(TypeDescription<ColorReplaceMechanic> type);

private:
    bool IsFree(const Block &block) const;
    SteppedTask Replace(Block block, const Definitions *definitions, Fix64 delay, Vector3 origin, int32_t color);
    Block CreateReplacement(const BlockDefinition &definition, const Vector3Int &cell, int32_t color) const;

    Ref<LiveStats> liveStats;
    // In milliseconds, and then in seconds.
    int32_t msBreakDelay = 0, msMorphDelay = 0, msTappableMorphDelay = 0, msDelayPerBlock = 0;
    Fix64 breakDelay, morphDelay, tappableMorphDelay, delayPerBlock;
    Ref<BlockDefinition> rainbowBlockDefinition, tappableRainbowBlockDefinition;
    Ref<Trait> colorTrait;
    // A kind with it keeps the old colour.
    Ref<Trait> inheritsColorTrait;
    // Blocks on such cells stay as they are.
    Ref<Trait> spawnerCell;
    // The message to a new block's view.
    Ref<Trait> morphIn;
    Ref<Trait> rainbowFireworks, tappable, suppressBreak;
    AssetMap<MatchCombo, Definitions> comboToReplacementBlockDefs;
};

}
