#pragma once

#include "SecondEngine/Core/BoardSimulator.h"

#include <span>

namespace PuzzleGame {

// Tells good targets from bad ones. Whoever selects targets gives it the board first. One that needs more preparation
// is an IFinalSetup too.
class TargetRule : public Component {
public:
    BoardSimulator &Simulator() const { return *simulator; }
    void SetSimulator(BoardSimulator &board) { simulator = &board; }

    // Before a selection of so many: the candidates end at the index.
    virtual void Precalculate(std::span<const Vector3Int> cells, int32_t invalidIndex, int32_t count) {}
    virtual bool Pass(const Vector3Int &cell) = 0;

    static void Describe(TypeDescription<TargetRule> type);

private:
    Ref<BoardSimulator> simulator;
};

}
