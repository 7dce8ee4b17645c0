#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

namespace MatchGame {

struct BoardConfiguration;

// Gives blocks another effector when certain effectors break them. So a row breaker that another one hits can break its
// column instead.
struct EffectorOverride {
    // Applies to breaks by one of these effectors, from one of these directions. No directions means any direction.
    std::vector<Ref<EffectorDefinition>> breakEffectors;
    std::vector<Vector2Int> breakDirections;
    // These blocks get overrideEffector.
    std::vector<Ref<BlockDefinition>> blocks;
    Ref<EffectorDefinition> overrideEffector;

    bool Applies(const BlockModel &block, const EffectCall &call) const;
    static void Describe(TypeDescription<EffectorOverride> type);
};

// The base of the effects that break the block on the cell.
class BlockBreakEffectDefinition : public EffectDefinition {
public:
    // Only the first one that applies is used.
    std::vector<EffectorOverride> effectorOverrides;
    // Fired from the block after it was broken.
    Ref<EffectorDefinition> additionalEffector;
    int32_t effectViewIndex = -1;
    // -1 plays none.
    int32_t breakSound = -1;
    Ref<Norvex::AnimatorViewParameter> anim;
    Ref<Norvex::AnimatorViewParameter> animRecreate;
    int32_t damage = 1;
    bool allowInterceptDepth = false;
    bool waitForAnimComplete = false;
    // Whether protected blocks break, too.
    bool unprotectTarget = false;

    static void Describe(TypeDescription<BlockBreakEffectDefinition> type);

protected:
    // Fills in the context with which this effect breaks the target.
    void Fill(BreakContext &context, BlockModel &target, const Vector3Int &cubeKey, const EffectCall &call) const;
    // Breaks the context's target, then fires additionalEffector from it. Call this only when Simulator::CanBreakBlock
    // has allowed the break.
    void Break(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue, const EffectCall &call) const;
};

// Breaks the block on the cell. If the cell is empty, Apply returns true, too.
class BreakEffectDefinition : public BlockBreakEffectDefinition {
public:
    Properties::Key propertyCheck = Properties::Key::None;
    // The configuration can choose one of these in place of anim.
    std::vector<Ref<Norvex::AnimatorViewParameter>> animOptions;
    // Whether the configuration decides if protected blocks break.
    bool useConfigOverrides = false;
    BreakContext::Type overrideBreakContextType = BreakContext::Type::Normal;
    Ref<Norvex::VibrationDefinition> breakVibration;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<BreakEffectDefinition> type);

protected:
    // Completes the context, and returns whether the simulator allows the break.
    bool CanBreak(Simulator &simulator, BreakContext &context) const;
};

// Looks up in the configuration how long a breaker waits to go off in a combo with a rainbow.
class EffectorConfigBlockDelayDefinition : public NamedAsset {
public:
    Ref<BlockDefinition> rowBreakerDelayKey;
    Ref<BlockDefinition> columnBreakerDelayKey;
    Ref<BlockDefinition> xBreakerDelayKey;
    Ref<BlockDefinition> bombBreakerDelayKey;
    Ref<BlockDefinition> beeBreakerDelayKey;

    // The delay for this block, in milliseconds; 0 if it is none of the five above.
    uint32_t GetDelayFromBlockDefinition(NameId block, const BoardConfiguration &configuration) const;
    static void Describe(TypeDescription<EffectorConfigBlockDelayDefinition> type);
};

// Plays chargeAnim on the block, and breaks the block after a delay.
class ChargeBreakEffectDefinition : public BreakEffectDefinition {
public:
    Ref<Norvex::AnimatorViewParameter> chargeAnim;
    // In milliseconds.
    uint32_t defaultDelayBetweenChargeAndBreak = 0;
    // Added to the default delay. With useDelayAsMax, the longer of the two delays is used instead.
    Ref<EffectorConfigBlockDelayDefinition> configBlockDelayDefinition;
    bool useDelayAsMax = false;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<ChargeBreakEffectDefinition> type);

private:
    uint32_t BreakDelay(const BlockModel &target, uint32_t parentDelay, const BoardConfiguration &configuration) const;
};

// Breaks the block if it has any of several properties.
class MultiPropBreakEffectDefinition : public BlockBreakEffectDefinition {
public:
    std::vector<Properties::Key> anyProperty;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<MultiPropBreakEffectDefinition> type);

private:
    bool CanBreak(Simulator &simulator, BreakContext &context) const;
};

// Lets a protected block be broken again. Apply always returns false.
class UnprotectEffectDefinition : public EffectDefinition {
public:
    bool allowInterceptDepth = false;
    bool unprotectTarget = false;
    // Whether the configuration decides instead of unprotectTarget.
    bool useConfigOverrides = false;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<UnprotectEffectDefinition> type);
};

// Does nothing to a cell, but counts it as hit.
class EmptyEffectDefinition : public EffectDefinition {
public:
    bool Apply(Simulator &, const Vector3Int &, Queue &, const EffectCall &) const override { return true; }
    static void Describe(TypeDescription<EmptyEffectDefinition> type);
};

}
