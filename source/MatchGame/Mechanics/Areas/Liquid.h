#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace Norvex {
class TriggerAnimatorViewParameter;
}

namespace MatchGame {

class MorphEffectDefinition;

// Gives a board a liquid. Levels are in hundredths of a row, from the bottom.
class LiquidConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    static constexpr int32_t FIXED_POINT_CONVERSION = 100;
    // A row counts as flooded when the liquid fills this percentage of it.
    static constexpr int32_t ROUND_VALUE = 70;

    int32_t drainStep = 100;
    // Whether drainers stop spawning when the liquid has sunk to levelMin.
    bool drainerToggle = true;
    int32_t fillStep = 100;
    // Whether fillers stop spawning when the liquid has risen to levelMax. They never stop if the board's top is below
    // that level.
    bool fillerToggle = true;
    int32_t levelMax = 900;
    int32_t levelMin = 0;
    // The level to which the liquid rises at the start.
    int32_t levelStart = 500;
    // Added to the liquid's level when the timer runs out.
    int32_t levelStep = 50;
    bool skipFirstAnim = false;
    // The timer runs out after this many moves without a broken filler or drainer; 0 for no timer.
    int32_t turnTimer = 0;
    static void Describe(TypeDescription<LiquidConfigDefinition> type);
};

struct LiquidSettings : MechanicSettings {
    // Breaking fillers raises the level, and breaking drainers lowers it. Fillers may stop spawning at levelMax, and
    // drainers at levelMin, but the generic kinds never stop.
    Ref<BlockDefinition> fillerBlock;
    Ref<BlockDefinition> genericFillerBlock;
    Ref<BlockDefinition> drainerBlock;
    Ref<BlockDefinition> genericDrainerBlock;
    // When no more fillers or drainers spawn, these effects change the ones on the board.
    Ref<MorphEffectDefinition> fillerMorph;
    Ref<MorphEffectDefinition> drainerMorph;

    float gameEntranceTimeScale = 2;
    // Animations of blocks that are dry, afloat in an odd column, and afloat in an even one.
    Ref<Norvex::TriggerAnimatorViewParameter> floatOff;
    Ref<Norvex::TriggerAnimatorViewParameter> floatOn;
    Ref<Norvex::TriggerAnimatorViewParameter> floatReverse;
    // -1 plays none.
    int32_t liquidSound = -1;
    static void Describe(TypeDescription<LiquidSettings> type);
};

struct LiquidState {
    enum class Float : int32_t { Off, On, Reverse };
    struct Animation {
        int32_t blockKey = 0;
        Float kind = Float::Off;
    };

    const LiquidConfigDefinition *config = nullptr;
    int32_t liquidLevel = 0;
    int32_t roundedLiquidLevel = 0;
    // Blocks that were broken since the liquid last moved.
    int32_t fillersBroken = 0;
    int32_t drainersBroken = 0;
    int32_t turnTimer = 0;
    bool applyTurnStep = false;
    bool fillerEnabled = true;
    bool drainerEnabled = true;
    bool didGameEntrance = false;
    // The last animation of each block, by the tile on which it stood then.
    std::vector<Animation> animationMap;
};

// A liquid that rises and falls. Blocks under it float upwards, and some blocks break when it reaches them. When its
// input becomes true, it rises to levelStart.
class Liquid final : public MechanicOf<LiquidSettings, LiquidState>,
                     public IInputHandler<bool>,
                     public Mechanic::IBreakBlockObserver,
                     public Mechanic::IMorphBlockObserver,
                     public Mechanic::IMoveCompleteObserver,
                     public Mechanic::IGravityChangedObserver,
                     public Mechanic::IPopulateObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;

    void OnBreakBlock(BreakContext &context, uint32_t, Queue &) override { TryProcessLiquidBlock(context); }
    void OnMorphBlock(BreakContext &context, uint32_t, Queue &) override { TryProcessLiquidBlock(context); }
    void OnMoveComplete() override;
    void OnGravityChanged(Queue &queue) override;
    void OnPopulate(Queue &queue) override;

    // Returns the level of the liquid in rows.
    float LiquidLevel() const { return float(state.liquidLevel) / LiquidConfigDefinition::FIXED_POINT_CONVERSION; }
    bool UnderLiquid(const TileModel *tile) const;

private:
    using Animation = LiquidState::Animation;
    using Float = LiquidState::Float;

    // The mechanic may be enabled even on a board without a liquid, where config is null.
    bool IsActive() const { return state.config && isEnabled; }
    void TryProcessLiquidBlock(const BreakContext &context);
    void Enter(Queue &queue);

    // Returns whether the level has changed.
    bool SetLiquidLevel(int32_t level);
    void UpdateLiquid(float timeScale, Queue &queue);
    void ApplyLiquidToTiles();
    void ApplyLiquidToggles(Queue &queue);
    void Toggle(bool &isSpawning, bool maySpawn, NameId kind, const MorphEffectDefinition *morph, Queue &queue);

    void ApplyLiquidToBlocks(Queue &queue);
    Float FloatOf(BlockModel &block, const TileModel &tile) const;
    bool WasSent(const Animation &animation, size_t place) const;

    Blocks found;
    std::vector<Animation> sentBefore;
};

}
