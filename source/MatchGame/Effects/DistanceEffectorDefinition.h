#pragma once

#include "MatchGame/Effects/BlockValidator.h"
#include "MatchGame/Effects/EffectorDefinition.h"

namespace MatchGame {

// Affects all cells of one layer of the board, like a wave that spreads from the origin.
class DistanceEffectorDefinition : public EffectorDefinition {
public:
    Ref<BoardDepthId> depthId;
    // Milliseconds by the distance from the origin. The last one is also for greater distances.
    std::vector<uint32_t> delaysPerDistance;
    // Whether the effect spreads from the centre of the board.
    bool centerEffect = false;
    // Blocks that this rejects are skipped.
    Ref<ScriptableBlockValidator> optionalValidator;

    static void Describe(TypeDescription<DistanceEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;
};

// Fires several effectors together as one.
class ListEffectorDefinition : public EffectorDefinition {
public:
    std::vector<Ref<EffectorDefinition>> effectors;
    static void Describe(TypeDescription<ListEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;
    std::span<const Ref<EffectorDefinition>> Members() const override { return effectors; }
};

}
