#pragma once

#include <cstdint>
#include <utility>

namespace Tarrowby {

// How the levels of the main map fall into episodes: the first ones are shorter.
struct LevelUtil {
    // See LevelNameMatchers.h.
    class BaseLevelNameMatcher;
    class LevelNameMatcherMainProgression;
    class LevelNameMatcherBiscaneWalk;

    // Numbers below the first level belong to the first episode.
    static int32_t GetEpisodeFromLevel(int32_t level);
    // The first and the last level.
    static std::pair<int32_t, int32_t> GetEpisodeLevelRange(int32_t episode);
    static int32_t GetMinLevel(int32_t episode) { return GetEpisodeLevelRange(episode).first; }
    static int32_t GetMaxLevel(int32_t episode) { return GetEpisodeLevelRange(episode).second; }

    // Whether the breakers of the level that is being played can be tapped.
    static bool IsInLevelNewGameplay();
};

}
