#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class EffectDefinition;

struct BreakSpecialBlocksSettings : MechanicSettings {
    // Affects all blocks of these kinds that have these properties.
    std::vector<Ref<BlockDefinition>> blocksToAffect;
    std::vector<Properties::Key> filterProperties;
    Ref<EffectDefinition> effectDefinition;
    bool applyInParallel = false;
    // Whether the blocks break on the next pass, and effectDefinition is ignored.
    bool deferredBreak = false;
    static void Describe(TypeDescription<BreakSpecialBlocksSettings> type);
};

// Sets off all special blocks, in random order.
class BreakSpecialBlocks final : public MechanicOf<BreakSpecialBlocksSettings> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;

private:
    Blocks blockModels;
};

struct DelayedBreakSettings : MechanicSettings {
    Ref<BlockDefinition> block;
    Ref<BreakActionDefinition> breakAction;
    Ref<Norvex::AnimatorViewParameter> animHit;
    static void Describe(TypeDescription<DelayedBreakSettings> type);
};

struct DelayedBreakState {
    std::vector<BreakContext> blocksToBreak;
    void Visit(KeptBlocks &kept) { kept(blocksToBreak); }
};

// Blocks that don't break when they are hit, but at the next step.
class DelayedBreak final : public MechanicOf<DelayedBreakSettings, DelayedBreakState>,
                           public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
    void Abandon() override { state = {}; }
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    std::vector<BreakContext> breaking;
};

}
