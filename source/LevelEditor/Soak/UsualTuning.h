#pragma once

#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

// How the running game tunes its levels. A test may change that as long as this lives.
class UsualTuning {
public:
    // With the level that is to be played, which may be left as it was designed.
    explicit UsualTuning(const MatchGame::AbstractLevelDefinition &level);
    ~UsualTuning();
    UsualTuning(const UsualTuning &) = delete;
    UsualTuning &operator=(const UsualTuning &) = delete;

    // Before an adapter is switched on or off.
    void Keep(const MatchGame::ILevelTuningAdapter &adapter);

private:
    std::vector<std::pair<const std::type_info *, bool>> switches;
    std::optional<Tarrowby::DynamicColorWeightsTuningAdapter::Overrides> colors;
    std::optional<Tarrowby::EveryoneHardDeltaTuningAdapter::Overrides> moves;
    // Of a level that had no changes of its own.
    std::string unchangedLevel;
    // Which entries for planted cascades count, by their ids.
    std::vector<std::pair<std::string, bool>> cascades;
};

}
