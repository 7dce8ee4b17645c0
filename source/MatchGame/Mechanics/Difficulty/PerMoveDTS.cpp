#include "MatchGame/Mechanics/Difficulty/PerMoveDTS.h"

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Difficulty/PerMoveProgressCalculator.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace MatchGame {

void PerMoveDTS::Initialize() { isEnabled = isEnabled && FindTuning() && FindProgress(); }

void PerMoveDTS::Finalize(Queue &) {
    const LevelStartDTSTuningData *tuning = FindTuning();
    if (!tuning)
        return;
    // Uses the moves of the whole level. The simulator may not have them yet: the level's boards share the moves, and
    // each board gets them only when play comes to it.
    const auto *level = dynamic_cast<const LevelDefinition *>(simulator->Services().CurrentLevel());
    state.initialMoves = level ? level->MoveCount() : simulator->CurrentMoveCount();
    state.processedMove = -1;
    state.controller.InitPid(tuning->alpha, tuning->beta, state.initialMoves, PID_MAX, PID_MIN, tuning->kp, PID_KD,
                             PID_KI);
}

bool PerMoveDTS::Apply(Queue &) {
    // The configuration may have enabled this mechanic for a level that lacks one of these.
    const LevelStartDTSTuningData *tuning = FindTuning();
    const PerMoveProgressCalculator *progress = FindProgress();
    if (!tuning || !progress || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    state.processedMove = simulator->CurrentMoveCount();
    state.moveNumber = state.initialMoves - state.processedMove;
    state.controller.CalculatePid(state.moveNumber, static_cast<float>(progress->Progress()), state.initialMoves,
                                  tuning->targetCompletion);
    return false;
}

std::string PerMoveDTS::TuningDetails() const { return "PID: " + (isEnabled ? ToText(PID()) : "DISABLED"); }

const LevelStartDTSTuningData *PerMoveDTS::FindTuning() const {
    const auto *tuning = simulator->GetTuningData<LevelStartDTSTuningData>();
    return tuning && tuning->enablePid ? tuning : nullptr;
}

const PerMoveProgressCalculator *PerMoveDTS::FindProgress() {
    if (!progressCalculator)
        progressCalculator = simulator->GetMechanic<PerMoveProgressCalculator>();
    return progressCalculator;
}

DESCRIBED_TYPE(MechanicDefinitionOf<PerMoveDTS>, "MatchGame.PerMoveDTSDefinition")

}
