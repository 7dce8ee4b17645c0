#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakOtherDepthSettings : MechanicSettings {
    // If there are several on one cell, the one at the greatest depth is hit.
    std::vector<Ref<BlockDefinition>> blocksToBreak;
    // Kinds of broken blocks that count even if something is left of them, and kinds that count only with an overridden
    // break action.
    std::vector<Ref<BlockDefinition>> ignoreDamageCheck;
    std::vector<Ref<BlockDefinition>> requiresOverrideBreakAction;
    int32_t breakEffectViewIndex = -1;
    int32_t damage = 0;
    // Whether the hit scores in the colour of the broken block.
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
