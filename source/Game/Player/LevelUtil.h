#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Tarrowby {

// How the levels of the main map fall into episodes, the first of which are shorter.
struct LevelUtil {
    // Defined in LevelNameMatchers.h.
    class BaseLevelNameMatcher;
    class LevelNameMatcherMainProgression;
    class LevelNameMatcherBiscaneWalk;

    static constexpr int32_t FIRST_MAP10_LEVEL = 6, FIRST_MAP10_EPISODE = 2, LEVELS_PER_MAP10 = 10;
    static constexpr int32_t FIRST_MAP15_LEVEL = 16, FIRST_MAP15_EPISODE = 3, LEVELS_PER_MAP15 = 15;
    static constexpr int32_t FIRST_MAP20_LEVEL = 136, FIRST_MAP20_EPISODE = 11, LEVELS_PER_MAP20 = 20;
    static constexpr int32_t MAX_STARS_PER_LEVEL = 3;

    // Numbers below the first level belong to the first episode.
    static int32_t GetEpisodeFromLevel(int32_t level);
    // The first and the last level.
    static std::pair<int32_t, int32_t> GetEpisodeLevelRange(int32_t episode);
    static int32_t GetMinLevel(int32_t episode) { return GetEpisodeLevelRange(episode).first; }
    static int32_t GetMaxLevel(int32_t episode) { return GetEpisodeLevelRange(episode).second; }
    static int32_t GetLastEpisodeLevelFromLevel(int32_t level) { return GetMaxLevel(GetEpisodeFromLevel(level)); }

    // A level's game is its number in its episode, from 1.
    static int32_t GetGameInEpisodeFromLevel(int32_t level);
    static std::pair<int32_t, int32_t> GetEpisodeGameTupleFromLevel(int32_t level);
    static int32_t GetLevelIdFromEpisodeGameTuple(int32_t episode, int32_t game);
    // Episode and game as analytics names them: "3_2".
    static std::string GetRoomIdFromLevel(int32_t level);
    // Reads a text such as "3_2" as episode and game. A number alone is a game of episode 0. Both are -1 if there are
    // other characters than digits and "_".
    static std::pair<int32_t, int32_t> ParseEpisodeAndGameString(std::string_view text);

    // Whether breakers can be tapped in the upcoming level.
    static bool IsInLevelNewGameplay();
    // The share of its goals that the current level has left: 1 at its start, 0 when all are met.
    static float GetGoalsRemaining();
};

struct LevelAttemptsHelper {
    // The attempts at the current level; 1 in worlds that keep no count.
    static int32_t GetCurrentLevelAttemptsForDb();
};

}
