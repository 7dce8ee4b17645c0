#pragma once

#include "MatchGame/Mechanics/Movers/MoverBoard.h"

namespace MatchGame {

// A board for one mechanic that observes breaks. Pieces lie at depth 0, and what covers them at depth 1.
template <typename M>
struct AreaBoard : MoverBoard<M> {
    // Hits a block in a turn of its own, whose commands Written() returns.
    bool Hit(const Vector3Int &cubeKey, int32_t damage = 1, BreakContext context = {}) {
        context.targetCubeKey = cubeKey;
        context.damage = damage;
        this->shown = &this->simulator->RecordingQueue();
        this->simulator->StartResolve("Test", *this->shown);
        const bool broke = this->simulator->TryBreakBlock(context, 0, *this->shown);
        this->simulator->EndResolve(*this->shown);
        return broke;
    }
    void Finalize() { this->Mover().Finalize(this->simulator->CountingQueue()); }

    BoardDepthId &covers = this->DefineDepth(1);
};

}
