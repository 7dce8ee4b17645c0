#pragma once

#include "Game/Player/LevelNameMatchers.h"

namespace Tarrowby {
class LevelDefinition;
}

namespace LevelEditor {

// The place of a level in the game, as its name tells it.
struct LevelContainerInfo {
    // The episode of the level; for a level of a BiscaneWalk "BW_" and the episode.
    std::string containerName;
    // -1 for levels of a BiscaneWalk, and for names of unknown form.
    int32_t levelIdx = -1;
    // The ending of the level's name, such as "-rudo"; may be empty.
    std::string altLevelInfo;
    bool isBiscaneWalk = false;

    bool HasData() const { return !containerName.empty(); }
    bool ValidateData() const { return HasData(); }
};

namespace LevelNames {

using LevelNameMatcherBiscaneWalk = Tarrowby::LevelUtil::LevelNameMatcherBiscaneWalk;
using LevelNameMatcherMainProgression = Tarrowby::LevelUtil::LevelNameMatcherMainProgression;

// Turns "levels/057" into "lv57d" and the other way round; returns an empty text for any other name.
std::string OtherLevelName(std::string_view name);
LevelContainerInfo GetLevelContainer(const Tarrowby::LevelDefinition *level, bool ignoreCase);
// The Master functions are for the names that designers give, the Distributed functions for those of the delivered
// files.
LevelNameMatcherBiscaneWalk &PatternMatcherMasterBW();
LevelNameMatcherBiscaneWalk &PatternMatcherDistributedBW();
LevelNameMatcherMainProgression &PatternMatcherMasterMain();
LevelNameMatcherMainProgression &PatternMatcherDistributedMain();

}

}
