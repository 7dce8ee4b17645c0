#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Queue.h"

namespace Hostside {
class AnimationClip;
}

namespace MatchGame {

class Simulator;

// How an effect comes to a cell.
struct EffectCall {
    // In milliseconds; for all that the effect shows.
    uint32_t parentDelay = 0;
    // How its commands join the queue.
    bool parallel = true;
    // Who applies it, and from which side; none for a mechanic.
    const EffectorDefinition *effector = nullptr;
    Vector2Int fromDirection;
    // The break that set it off, if any.
    BreakContext *breakContext = nullptr;
    // What one firing remembers from cell to cell, such as a colour that it has chosen. Whoever fires an effect at
    // several cells lends it one of these.
    struct Memory {
        int32_t variantIndex = -1;
    };
    Memory *memory = nullptr;
};

// Does one thing to one cell: breaks the block there, changes it, or makes one. Effects are shared by all boards and
// keep no state.
class EffectDefinition : public NamedAsset {
public:
    // Played on the cell's tile.
    Ref<Hostside::AnimationClip> tileClip;

    // Whether the cell counts as reached.
    virtual bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const = 0;
    static void Describe(TypeDescription<EffectDefinition> type);

protected:
    // The block that an effect on the cell meets. With interception that is one at another depth where the tile says
    // so.
    static BlockModel *FindTarget(const BoardModel &board, const Vector3Int &cubeKey, bool allowInterceptDepth = false);
};

}
