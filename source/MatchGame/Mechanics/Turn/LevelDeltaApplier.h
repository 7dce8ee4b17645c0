#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/BoardServices.h"
#include "MatchGame/Simulator/TuningData.h"

namespace MatchGame {

// Applies a server's changes to a level when it starts: each board gets its own colour weights and goals.
class LevelDeltaApplier final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }

    // Applies the delta to the goals. There needn't be a board yet, but the rules must have been prepared by
    // BoardDefinition::Prepare.
    static void ApplyBoardObjectivesDelta(const Tuning::BoardDelta &delta, BlockGoalSet &goals,
                                          const BoardDefinition &rules, const BoardServices &services);

private:
    void ApplyColorRatios(const Tuning::BoardDelta &delta);
};

}
