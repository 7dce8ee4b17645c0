#pragma once

#include "Game/Player/LevelNameMatchers.h"

namespace Tarrowby {
class LevelDefinition;
}

namespace LevelEditor {

// What the name of a level says of its place.
struct LevelContainerInfo {
    // The episode, or "BW_" and the episode of a walk.
    std::string containerName;
    // -1 for levels of a walk, and for names that say nothing.
    int32_t levelIdx = -1;
    // What the name ends with.
    std::string altLevelInfo;
    bool isBiscaneWalk = false;

    bool HasData() const { return !containerName.empty(); }
    bool ValidateData() const { return HasData(); }
};

namespace LevelNames {

using LevelNameMatcherBiscaneWalk = Tarrowby::LevelUtil::LevelNameMatcherBiscaneWalk;
using LevelNameMatcherMainProgression = Tarrowby::LevelUtil::LevelNameMatcherMainProgression;

// "lv57d" for "levels/057", and the way back; empty for any other name.
std::string OtherLevelName(std::string_view name);
LevelContainerInfo GetLevelContainer(const Tarrowby::LevelDefinition *level, bool ignoreCase);
// For the names that designers give, and for those of the delivered files.
LevelNameMatcherBiscaneWalk &PatternMatcherMasterBW();
LevelNameMatcherBiscaneWalk &PatternMatcherDistributedBW();
LevelNameMatcherMainProgression &PatternMatcherMasterMain();
LevelNameMatcherMainProgression &PatternMatcherDistributedMain();

}

}
