#pragma once

#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class PerMoveProgressCalculator;

struct DifficultyProgress {
    PIDHelper controller;
    int32_t initialMoves = 0;
    // How many moves were left when Apply last ran (-1 before that), and how many were used by then.
    int32_t processedMove = 0;
    int32_t moveNumber = 0;
};

// Compares the player's progress with the target after each move, and computes how much to adjust the difficulty. Only
// for levels whose tuning enables it, on boards that measure progress.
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
    // List this mechanic after the PerMoveProgressCalculator. Otherwise it uses the progress of the previous move.
    bool Apply(Queue &queue) override;
    std::string TuningDetails() const override;

private:
    // Returns null if the level has no such tuning.
    const LevelStartDTSTuningData *FindTuning() const;
    const PerMoveProgressCalculator *FindProgress();

    const PerMoveProgressCalculator *progressCalculator = nullptr;
};

}
