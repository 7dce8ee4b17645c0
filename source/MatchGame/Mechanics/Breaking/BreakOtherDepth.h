#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakOtherDepthSettings : MechanicSettings {
    // The kinds of blocks that are hit. If a cell holds several of them, only the one at the greatest depth is hit.
    std::vector<Ref<BlockDefinition>> blocksToBreak;
    // Kinds in ignoreDamageCheck hit the other depth even when they are only damaged, not destroyed. Kinds in
    // requiresOverrideBreakAction hit it only if their useOverrideBreakAction is set.
    std::vector<Ref<BlockDefinition>> ignoreDamageCheck;
    std::vector<Ref<BlockDefinition>> requiresOverrideBreakAction;
    int32_t breakEffectViewIndex = -1;
    int32_t damage = 0;
    // Has no effect: no code reads the colour that it copies.
    bool copyInstigatorColor = false;
    static void Describe(TypeDescription<BreakOtherDepthSettings> type);
};

struct BreakOtherDepthState {
    bool didBreak = false;
};

// Breaks the blocks under or over a broken one.
class BreakOtherDepth final : public MechanicOf<BreakOtherDepthSettings, BreakOtherDepthState>,
                              public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    bool Apply(Queue &) override { return std::exchange(state.didBreak, false); }
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    bool Passes(const BreakContext &context) const;
    BlockModel *FindTarget(const Vector2Int &gridKey) const;
};

}
