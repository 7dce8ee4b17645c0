#pragma once

#include "MatchGame/Mechanics/MechanicMap.h"

namespace MatchGame {

class EffectDefinition;

struct EffectRandomSettings : MechanicSettings {
    Ref<EffectDefinition> effectDefinition;
    bool applyInParallel = false;
    // Only blocks of these kinds that have all of the properties.
    std::vector<Ref<BlockDefinition>> blocksToAffect;
    std::vector<Properties::Key> requiredProperties;
    static void Describe(TypeDescription<EffectRandomSettings> type);
};

// Applies an effect to so many blocks by chance, when an input asks for it.
class EffectRandom : public MechanicOf<EffectRandomSettings>, public IInputHandler<int32_t> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;

protected:
    bool ApplyEffect(const EffectDefinition *effect, int32_t count, BreakContext *breakContext, Queue &queue);

private:
    void GetRandomBlockModels(int32_t count);
    // Tuning may name cells that come first, and that chance keeps off otherwise.
    void PreferSetPositions(const EffectDefinition &effect);

    Blocks blockModels;
    Blocks paintedBlocks;
};

struct RankedEffectRandomSettings : EffectRandomSettings {
    // By rank, from 1 on. They take the place of the single effect.
    std::vector<Ref<EffectDefinition>> effectDefinitions;
    static void Describe(TypeDescription<RankedEffectRandomSettings> type);
};

// The same at one of several strengths: the input's x is the number of blocks, its y the rank of the effect.
class RankedEffectRandom final : public MechanicOf<RankedEffectRandomSettings, NoState, EffectRandom>,
                                 public IInputHandler<Vector2Int> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

struct ReplaceContext {
    int32_t count = 0;
    // The morph effect works in its other way.
    bool altMorphBehavior = false;
};
std::string InputText(const ReplaceContext &value);

// The same for boosters that the player takes into the level.
class ReplaceRandomWithBlock final : public MechanicOf<EffectRandomSettings, NoState, EffectRandom>,
                                     public IInputHandler<ReplaceContext> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

}
