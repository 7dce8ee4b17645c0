/*
 * Takes the tuning data's entry for the current board and lays it over the level's settings: first
 * the runtime colour ratios, then the colour factory's weights, then the goals. Values that the
 * entry leaves out stay as the level has them.
 */
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void LevelDeltaApplier::Finalize(Queue &queue) {
    const auto *tuning = simulator->GetTuningData<Tuning::LevelDelta>();
    // Depends only on whether there is tuning data, so the mechanic stays enabled on a board for
    // which the data has no entry.
    isEnabled = tuning != nullptr;
    const int32_t index = simulator->BoardIndex();
    if (!tuning || !tuning->board || !IsInside(index, static_cast<int>(tuning->board->size())))
        return;
    const Tuning::BoardDelta &delta = (*tuning->board)[index];
    ApplyColorRatios(delta);
    SetColorWeights(Board(), delta.colorFactory, delta.colorFactoryDcw);
    if (BlockGoalSet *goals = simulator->GetBlockGoalSet())
        ApplyBoardObjectivesDelta(delta, *goals, Board().Definition(), simulator->Services());
}

void LevelDeltaApplier::ApplyColorRatios(const Tuning::BoardDelta &delta) {
    RuntimeColorInfo *info = simulator->GetRuntimeColorInfo();
    Mechanic *mechanic = simulator->RuntimeColorWeightMechanic();
    const auto *weights = dynamic_cast<const IRuntimeColorWeight *>(mechanic);
    if (!info || !weights)
        return;
    // The changes go into a copy, so ratios that fail validation never replace those in use.
    RuntimeColorInfo changed = *info;
    changed.enabled = delta.rcwEnabled.value_or(changed.enabled);
    if (!delta.baseColorRatio.empty())
        changed.baseColorRatio = delta.baseColorRatio;
    if (!delta.dcwColorRatio.empty())
        changed.dcwColorRatio = delta.dcwColorRatio;
    // Stored before validation: the switch takes effect even if the ratios are then skipped or
    // rejected.
    info->enabled = changed.enabled;
    if (!mechanic->isEnabled || !changed.enabled)
        return;
    if (weights->ValidateColorRatios(changed, true))
        *info = changed;
    else
        simulator->Services().LogError("LevelDeltaApplier", "Finalize", "ValidateColorRatio: " + changed.ToString());
}

void LevelDeltaApplier::ApplyBoardObjectivesDelta(const Tuning::BoardDelta &delta, BlockGoalSet &goals,
                                                  const BoardDefinition &rules, const BoardServices &services) {
    const std::vector<int32_t> counts = delta.objectiveCounts.value_or(std::vector<int32_t>());
    if (!delta.objectiveTypes) {
        // Without types, counts pair up with the goals by index and -1 keeps a goal's count. Goals
        // of 10, 20 and 30 with counts of -1 and 5 become 10, 5 and 30.
        for (size_t i = 0; i < std::min(goals.Goals().size(), counts.size()); i++) {
            if (counts[i] != -1)
                goals.Goals()[i].count = std::abs(counts[i]);
        }
        return;
    }
    if (delta.objectiveTypes->size() != counts.size())
        return;
    std::vector<BlockGoal> objectives;
    for (const std::string &type : *delta.objectiveTypes) {
        // The number of objectives found so far is the index of the next count. After an unknown
        // type that index lags behind, but the list is then too short and the size check below
        // discards it, so the old goals stay.
        if (BlockDetector *detector = rules.FindDetector(NameId(type)))
            objectives.emplace_back(detector, counts[objectives.size()]);
        else
            services.LogError("LevelDeltaApplier", "ApplyBoardObjectivesDelta",
                              "Can't apply delta block type: " + type);
    }
    if (objectives.size() == counts.size())
        goals.Goals() = std::move(objectives);
}

DESCRIBED_TYPE(MechanicDefinitionOf<LevelDeltaApplier>, "MatchGame.LevelDeltaApplierDefinition")

}
