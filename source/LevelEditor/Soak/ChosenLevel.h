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

// Where the player of the running game is, and what he has chosen to play. Another level may take him along as long as
// this lives: then he is back, and can play on as if nothing had been.
class ChosenLevel {
public:
    ChosenLevel();
    ~ChosenLevel();
    ChosenLevel(const ChosenLevel &) = delete;
    ChosenLevel &operator=(const ChosenLevel &) = delete;

private:
    bool isKnown = false;
    int32_t world = 0;
    // Whose world it is, if it is that of an event with a screen of its own.
    std::string worldsEvent;
    // As it is saved, which may be more than there are levels.
    Value unlockedLevel;
    int32_t maxEpisodes = 0;
    int32_t level = 0;
    Ref<Tarrowby::LevelDefinition> definition;
    std::shared_ptr<const MatchGame::BlockGoalSet> goals;
};

}
