#pragma once

#include "MatchGame/Levels/BlockGoal.h"

namespace Tarrowby {

// Changes the goals of levels, as long as a feature has added this to the level manager.
class LevelBlockGoalRemapDefinition final : public DataAsset {
public:
    struct BlockDetectorRemap {
        Ref<MatchGame::BlockDetector> origBlockDetector;
        Ref<MatchGame::BlockDetector> newBlockDetector;
        static void Describe(TypeDescription<BlockDetectorRemap> type);
    };
    struct BlockDetectorRemapGroup {
        // Applied in order: each remap sees what those before it have made of a goal.
        std::vector<BlockDetectorRemap> list;
        static void Describe(TypeDescription<BlockDetectorRemapGroup> type);
    };

    BlockDetectorRemapGroup blockDetectorRemapGroup;

    static void RemapBlockGoalSet(MatchGame::BlockGoalSet &goals, const LevelBlockGoalRemapDefinition &remap);
    static void Describe(TypeDescription<LevelBlockGoalRemapDefinition> type);
};

}
