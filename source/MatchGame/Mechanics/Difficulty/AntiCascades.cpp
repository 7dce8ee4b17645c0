/*
 * Recolours freshly spawned blocks that would match, once a move has had enough cascades or a
 * random draw says so. Apply goes through the refill's blocks and leaves the choice of colour to
 * PreventMatch, while IsHindered turns the difficulty controller's output into a probability.
 */
#include "MatchGame/Mechanics/Difficulty/AntiCascades.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool AntiCascades::Apply(Queue &queue) {
    // IsHindered comes first, so its random number is drawn whatever the cascade count. Swapping
    // the conditions would change the sequence of random numbers.
    if (!IsHindered() && simulator->CascadesCount() < settings.maxCascades)
        return false;
    for (const Simulator::SpawnedBlock &spawned : simulator->GetSpawnedBlocks()) {
        BlockModel &block = *spawned.block;
        if (block.variants.size() != 1 || !Board().GetBool(block, Properties::Key::Matchable))
            continue;
        PreventMatch(Board(), matchMaker, *state.shapes, block);
        // The spawn command was made before the recolouring, so it has to take over the block's
        // new state.
        if (spawned.command)
            spawned.command->Refresh(block);
    }
    return false;
}

bool AntiCascades::IsHindered() const {
    const auto *tuning = simulator->GetTuningData<LevelStartDTSTuningData>();
    if (!tuning || !tuning->enableHinder || !tuning->enablePid)
        return false;
    const auto *difficulty = simulator->GetMechanic<IDifficultyController>();
    const double output = difficulty ? difficulty->PID() : 0;
    float probability = 0;
    // The first range that contains the output wins, so the order matters if ranges overlap.
    for (const HinderThresholdData &range : tuning->hinderDataList) {
        if (range.Contains(output)) {
            probability = range.Probability;
            break;
        }
    }
    // Without a fitting range the probability stays 0, which can't exceed the draw, yet a number
    // is still used up.
    return probability > Board().random.NextFloat();
}

void AntiCascadesSettings::Describe(TypeDescription<AntiCascadesSettings> type) {
    type.Base<MechanicSettings>().Fields<&AntiCascadesSettings::maxCascades>();
    MatchRules::DescribeIn(type);
}
DESCRIBED_TYPE(MechanicDefinitionOf<AntiCascades>, "MatchGame.AntiCascadesDefinition")

}
