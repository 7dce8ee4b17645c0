#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/TuningData.h"

namespace MatchGame {

// Applies what a server has changed about a level when it starts: to each board its own part, which is how colours are
// shared out, and the goals.
class LevelDeltaApplier final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }

private:
    void ApplyColorRatios(const Tuning::BoardDelta &delta);
    void ApplyBoardObjectivesDelta(const Tuning::BoardDelta &delta, BlockGoalSet &goals);
};

}
