#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Queue.h"

namespace Hostside {
class AnimationClip;
}

namespace MatchGame {

class Simulator;

// How an effect is applied to a cell.
struct EffectCall {
    // The delay of all that the effect shows, in milliseconds.
    uint32_t parentDelay = 0;
    // Whether the effect's commands join the queue in parallel, not in series.
    bool parallel = true;
    // The effector that applies the effect, and the direction that it comes from. Null for a mechanic.
    const EffectorDefinition *effector = nullptr;
    Vector2Int fromDirection;
    // The break that set off the effect, if any.
    BreakContext *breakContext = nullptr;
    // What one firing remembers from cell to cell, such as a colour that was chosen. Code that applies an effect to
    // several cells provides this memory.
    struct Memory {
        int32_t variantIndex = -1;
    };
    Memory *memory = nullptr;
};

// Does one thing to one cell: breaks the block there, changes it, or makes one. Effects are shared by all boards and
// keep no state.
class EffectDefinition : public NamedAsset {
public:
    // Played on the tile of the cell.
    Ref<Hostside::AnimationClip> tileClip;

    // Applies the effect, and returns whether the cell counts as hit: usually, whether the effect did anything there.
    virtual bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const = 0;
    static void Describe(TypeDescription<EffectDefinition> type);

protected:
    // Returns the block that an effect on the cell hits. With allowInterceptDepth the tile can redirect the hit to
    // another depth.
    static BlockModel *FindTarget(const BoardModel &board, const Vector3Int &cubeKey, bool allowInterceptDepth = false);
};

}
