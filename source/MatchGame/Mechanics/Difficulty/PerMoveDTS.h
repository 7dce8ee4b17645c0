#pragma once

#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class PerMoveProgressCalculator;

struct DifficultyProgress {
    PIDHelper controller;
    int32_t initialMoves = 0;
    // The moves left at the last step (-1 before the first), and the moves used by then.
    int32_t processedMove = 0;
    int32_t moveNumber = 0;
};

// Tells the difficulty controller after each move how far the player has come. Only for levels with such tuning, on
// boards that measure progress.
class PerMoveDTS final : public MechanicOf<MechanicSettings, DifficultyProgress>, public IDifficultyController {
public:
    static constexpr double PID_MIN = -1;
    static constexpr double PID_MAX = 1;
    static constexpr double PID_KD = 0.001;
    static constexpr double PID_KI = 0.01;

    using MechanicOf::MechanicOf;

    double PID() const override { return state.controller.PID; }
    const DifficultyProgress &Steps() const { return state; }

    void Initialize() override;
    void Finalize(Queue &queue) override;
    // Uses the progress of the previous move if this mechanic comes before the progress calculator in the board's list.
    bool Apply(Queue &queue) override;
    std::string TuningDetails() const override;

private:
    // Returns null if the level has no such tuning.
    const LevelStartDTSTuningData *FindTuning() const;
    const PerMoveProgressCalculator *FindProgress();

    const PerMoveProgressCalculator *progressCalculator = nullptr;
};

}
