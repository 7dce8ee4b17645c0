#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Tarrowby {

// What the map needs to know of a level.
struct LevelHeaderData {
    // The difficulty set by the designer, and the one that is shown, by the configuration.
    int32_t Difficulty = 0;
    int32_t DifficultyIndicator = 0;
    // The points for each star.
    int32_t Score1 = 0, Score2 = 0, Score3 = 0;
    std::string LevelBundleName;
};

struct LevelHeaderDataUtil {
    // Nullopt unless the world that is shown has loaded it.
    static std::optional<LevelHeaderData> GetLevelHeaderData(int32_t level);
};

}
