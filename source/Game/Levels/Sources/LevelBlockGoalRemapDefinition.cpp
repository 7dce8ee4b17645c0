/*
 * Swaps the block detectors in a level's goals according to a list of pairs held in an asset.
 * LevelChooser::CreateGoals applies each remap that was added to it, on goals it has just created.
 */
#include "Game/Levels/Sources/LevelBlockGoalRemapDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LevelBlockGoalRemapDefinition::RemapBlockGoalSet(MatchGame::BlockGoalSet &goals,
                                                      const LevelBlockGoalRemapDefinition &remap) {
    for (MatchGame::BlockGoal &goal : goals.Goals()) {
        for (const BlockDetectorRemap &pair : remap.blockDetectorRemapGroup.list) {
            // The loop goes on after a match, so pairs can chain. With A to B followed by B to C,
            // a goal for A ends as C; with the pairs the other way round it ends as B.
            if (goal.blockDetector == pair.origBlockDetector)
                goal.blockDetector = pair.newBlockDetector;
        }
    }
}

void LevelBlockGoalRemapDefinition::BlockDetectorRemap::Describe(TypeDescription<BlockDetectorRemap> type) {
    type.Fields<&BlockDetectorRemap::origBlockDetector, &BlockDetectorRemap::newBlockDetector>();
}
void LevelBlockGoalRemapDefinition::BlockDetectorRemapGroup::Describe(TypeDescription<BlockDetectorRemapGroup> type) {
    type.Fields<&BlockDetectorRemapGroup::list>();
}
void LevelBlockGoalRemapDefinition::Describe(TypeDescription<LevelBlockGoalRemapDefinition> type) {
    type.Base<DataAsset>().Fields<&LevelBlockGoalRemapDefinition::blockDetectorRemapGroup>();
}
DESCRIBED_TYPE(LevelBlockGoalRemapDefinition, "Tarrowby.LevelBlockGoalRemapDefinition")

}
