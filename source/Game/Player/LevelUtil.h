#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Tarrowby {

// How the levels of the main map fall into episodes: the first ones are shorter.
struct LevelUtil {
    // See LevelNameMatchers.h.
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

    // A level's game is its place in its episode, from 1.
    static int32_t GetGameInEpisodeFromLevel(int32_t level);
    static std::pair<int32_t, int32_t> GetEpisodeGameTupleFromLevel(int32_t level);
    static int32_t GetLevelIdFromEpisodeGameTuple(int32_t episode, int32_t game);
    // Episode and game as analytics names them: "3_2".
    static std::string GetRoomIdFromLevel(int32_t level);
    // The way back. A number alone is a game of episode 0, and both are -1 for other characters than digits and "_".
    static std::pair<int32_t, int32_t> ParseEpisodeAndGameString(std::string_view text);

    // Whether the breakers of the level that the player has come to can be tapped.
    static bool IsInLevelNewGameplay();
    // Of the level that is played: 1 at its start, 0 when all are met.
    static float GetGoalsRemaining();
};

struct LevelAttemptsHelper {
    // At the current level. Worlds that keep no count have 1.
    static int32_t GetCurrentLevelAttemptsForDb();
};

}
