#pragma once

#include "MatchGame/Mechanics/MechanicMap.h"

namespace MatchGame {

class EffectDefinition;

struct EffectRandomSettings : MechanicSettings {
    Ref<EffectDefinition> effectDefinition;
    bool applyInParallel = false;
    // Affects only blocks of these kinds that have all of the properties.
    std::vector<Ref<BlockDefinition>> blocksToAffect;
    std::vector<Properties::Key> requiredProperties;
    static void Describe(TypeDescription<EffectRandomSettings> type);
};

// Applies an effect to random blocks. The input is the number of blocks.
class EffectRandom : public MechanicOf<EffectRandomSettings>, public IInputHandler<int32_t> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;

protected:
    bool ApplyEffect(const EffectDefinition *effect, int32_t count, BreakContext *breakContext, Queue &queue);

private:
    void GetRandomBlockModels(int32_t count);
    // Reorders blockModels: blocks on cells that the tuning data sets for this effect come first. Blocks on cells that
    // it sets for other effects are removed.
    void PreferSetPositions(const EffectDefinition &effect);

    Blocks blockModels;
    Blocks paintedBlocks;
};

struct RankedEffectRandomSettings : EffectRandomSettings {
    // The effects by rank, from 1 on. They are used instead of the base's effectDefinition.
    std::vector<Ref<EffectDefinition>> effectDefinitions;
    static void Describe(TypeDescription<RankedEffectRandomSettings> type);
};

// Like EffectRandom, but with several effects: the input's x is the number of blocks, its y the rank of the effect.
class RankedEffectRandom final : public MechanicOf<RankedEffectRandomSettings, NoState, EffectRandom>,
                                 public IInputHandler<Vector2Int> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

struct ReplaceContext {
    int32_t count = 0;
    // Whether the morph effect takes the new blocks from its alternative lists.
    bool altMorphBehavior = false;
};
std::string InputText(const ReplaceContext &value);

// Turns random blocks into a booster that the player takes into the level, such as a bomb.
class ReplaceRandomWithBlock final : public MechanicOf<EffectRandomSettings, NoState, EffectRandom>,
                                     public IInputHandler<ReplaceContext> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

}
