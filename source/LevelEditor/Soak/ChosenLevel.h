#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Value.h"

#include <memory>

namespace MatchGame {
class BlockGoalSet;
}

namespace Tarrowby {
class LevelDefinition;
}

namespace LevelEditor {

// Remembers the running game's world, unlocked levels and chosen level, so that other levels can be played. The
// destructor restores them.
class ChosenLevel {
public:
    ChosenLevel();
    ~ChosenLevel();
    ChosenLevel(const ChosenLevel &) = delete;
    ChosenLevel &operator=(const ChosenLevel &) = delete;

private:
    bool isKnown = false;
    int32_t world = 0;
    // The event to whose world the player has gone. Only set if that event has a screen of its own.
    std::string worldsEvent;
    // The player's highest unlocked level as it is saved. It may be greater than the number of the last level.
    Value unlockedLevel;
    int32_t maxEpisodes = 0;
    int32_t level = 0;
    Ref<Tarrowby::LevelDefinition> definition;
    std::shared_ptr<const MatchGame::BlockGoalSet> goals;
};

}
