#pragma once

#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

// Remembers how the running game tunes its levels. A test may change that as long as this object lives, and the
// destructor restores it.
class UsualTuning {
public:
    // `level` is the one that the test plays. If the test adds an entry for it to LevelDeltasConfig, the destructor
    // removes that entry.
    explicit UsualTuning(const MatchGame::AbstractLevelDefinition &level);
    ~UsualTuning();
    UsualTuning(const UsualTuning &) = delete;
    UsualTuning &operator=(const UsualTuning &) = delete;

    // Remembers whether the adapter is on. Call this before switching it.
    void Keep(const MatchGame::ILevelTuningAdapter &adapter);

private:
    std::vector<std::pair<const std::type_info *, bool>> switches;
    std::optional<Tarrowby::DynamicColorWeightsTuningAdapter::Overrides> colors;
    std::optional<Tarrowby::EveryoneHardDeltaTuningAdapter::Overrides> moves;
    // The level, if the live configuration had no entry for it before the test. The destructor then removes the one
    // that the test has added. Empty if there was an entry.
    std::string unchangedLevel;
    // For each entry of the cascade generator's configuration: its id, and whether it was enabled.
    std::vector<std::pair<std::string, bool>> cascades;
};

}
