#pragma once

#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

class LiveStats;

// Combines the colour special with another one: all blocks of a colour turn into that other special, one after the
// other, and go off.
class ColorReplaceMechanic final : public Mechanic, public IInitialSetup {
public:
    using Definitions = std::vector<Ref<BlockDefinition>>;

    // Asks for a hit on the new block.
    OrderedEvent<Vector3Int> tryBreakAt;
    // Ask to remove the old block, and to add the new one.
    OrderedEvent<Block> forceBreak, spawn;
    // Lets a ray be drawn to each block before it is replaced. The arguments are the ray's start, the vector from there
    // to the block, and the block's colour.
    OrderedEvent<Vector3, Vector3, int32_t> onValidReplaceBlock;

    void InitialSetup() override;
    void OnCombo(const Block::Combo &blockCombo);
    // A random colour that is on the board, or 0.
    int32_t RandomColor();
    // Schedules the replacement of all blocks of this colour, one after another. The definitions must live until all
    // are replaced.
    void ScheduleReplaces(const Block &sourceBlock, int32_t color, const Definitions &replacementBlockDefs,
                          Fix64 comboMorphDelay, const Vector3 &origin);

    static void Describe(TypeDescription<ColorReplaceMechanic> type);

private:
    bool IsFree(const Block &block) const;
    SteppedTask Replace(Block block, const Definitions *definitions, Fix64 delay, Vector3 origin, int32_t color);
    Block CreateReplacement(const BlockDefinition &definition, const Vector3Int &cell, int32_t color) const;

    Ref<LiveStats> liveStats;
    // The delays as they are set, in milliseconds; below them the same in seconds.
    int32_t msBreakDelay = 0, msMorphDelay = 0, msTappableMorphDelay = 0, msDelayPerBlock = 0;
    Fix64 breakDelay, morphDelay, tappableMorphDelay, delayPerBlock;
    Ref<BlockDefinition> rainbowBlockDefinition, tappableRainbowBlockDefinition;
    Ref<Trait> colorTrait;
    // A special with this trait keeps the colour of the block that it replaces.
    Ref<Trait> inheritsColorTrait;
    // Blocks on cells with this trait stay as they are.
    Ref<Trait> spawnerCell;
    // The trait that is sent to each new block's view, as a message.
    Ref<Trait> morphIn;
    Ref<Trait> rainbowFireworks, tappable, suppressBreak;
    AssetMap<MatchCombo, Definitions> comboToReplacementBlockDefs;
};

}
