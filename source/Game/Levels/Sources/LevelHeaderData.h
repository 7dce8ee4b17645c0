#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Tarrowby {

// What the map needs to know of a level.
struct LevelHeaderData {
    // The difficulty that the designer has set, and the one that the player is shown, which the configuration can
    // change.
    int32_t Difficulty = 0;
    int32_t DifficultyIndicator = 0;
    // The points for each star.
    int32_t Score1 = 0, Score2 = 0, Score3 = 0;
    std::string LevelBundleName;
};

struct LevelHeaderDataUtil {
    // Returns nullopt if the current world (WorldLevels) hasn't loaded this level's data.
    static std::optional<LevelHeaderData> GetLevelHeaderData(int32_t level);
};

}
