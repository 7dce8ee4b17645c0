#pragma once

#include "SecondEngine/Core/BoardSimulator.h"

#include <span>

namespace PuzzleGame {

// Tells good targets from bad ones. Whoever selects targets calls SetSimulator() first. A rule that needs more
// preparation also implements IFinalSetup.
class TargetRule : public Component {
public:
    BoardSimulator &Simulator() const { return *simulator; }
    void SetSimulator(BoardSimulator &board) { simulator = &board; }

    // Called before `count` targets are selected. Only the first invalidIndex cells can still become targets.
    virtual void Precalculate(std::span<const Vector3Int> cells, int32_t invalidIndex, int32_t count) {}
    virtual bool Pass(const Vector3Int &cell) = 0;

    static void Describe(TypeDescription<TargetRule> type);

private:
    Ref<BoardSimulator> simulator;
};

}
