/*
 * Converts between level numbers and episodes of the main map, and answers a few questions about
 * the level in play. The conversions rest on one table of stretches, in which Find picks the entry
 * for a level or an episode; the rest is arithmetic from that entry's start. The questions about
 * play get their answers from the level manager and the user's progression.
 */
#include "Game/Player/LevelUtil.h"

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

#include <algorithm>
#include <iterator>

namespace Tarrowby {

namespace {

// Consecutive episodes of the same length.
struct Stretch {
    int32_t firstEpisode;
    int32_t firstLevel;
    int32_t levelsPerEpisode;
};
// Both start columns must rise, since Find searches them by bisection. Each stretch must also end
// where the next begins: episodes 3 to 10 have 8 * 15 = 120 levels, so from level 16 the next
// stretch starts at 136.
constexpr Stretch STRETCHES[] = {
    {1, 1, LevelUtil::FIRST_MAP10_LEVEL - 1},
    {LevelUtil::FIRST_MAP10_EPISODE, LevelUtil::FIRST_MAP10_LEVEL, LevelUtil::LEVELS_PER_MAP10},
    {LevelUtil::FIRST_MAP15_EPISODE, LevelUtil::FIRST_MAP15_LEVEL, LevelUtil::LEVELS_PER_MAP15},
    {LevelUtil::FIRST_MAP20_EPISODE, LevelUtil::FIRST_MAP20_LEVEL, LevelUtil::LEVELS_PER_MAP20},
};

// Finds the first stretch that starts after the number and steps back one. Level 16 stops at the
// entry for 136 and returns the one for 16. Numbers before the table get the first entry, and the
// last one has no upper end.
const Stretch &Find(int32_t Stretch::*first, int32_t number) {
    const Stretch *const next = std::ranges::upper_bound(STRETCHES, number, {}, first);
    return next == STRETCHES ? *next : *std::prev(next);
}

}

// Level 40 lies in the stretch from level 16: 24 / 15 is 1, so it is in episode 3 + 1 = 4. The
// lower limit of 0 keeps numbers below 1 in episode 1.
int32_t LevelUtil::GetEpisodeFromLevel(int32_t level) {
    const Stretch &stretch = Find(&Stretch::firstLevel, level);
    return stretch.firstEpisode + std::max(0, level - stretch.firstLevel) / stretch.levelsPerEpisode;
}

// Episode 4 starts at 16 + 1 * 15 = 31 and ends at 45. Episodes below 1 get the range of the
// first.
std::pair<int32_t, int32_t> LevelUtil::GetEpisodeLevelRange(int32_t episode) {
    const Stretch &stretch = Find(&Stretch::firstEpisode, episode);
    const int32_t first = stretch.firstLevel + std::max(0, episode - stretch.firstEpisode) * stretch.levelsPerEpisode;
    return {first, first + stretch.levelsPerEpisode - 1};
}

// Level 40 is game 40 - 31 + 1 = 10 of episode 4. Levels below 1 give 0 or less.
int32_t LevelUtil::GetGameInEpisodeFromLevel(int32_t level) {
    return level - GetMinLevel(GetEpisodeFromLevel(level)) + 1;
}

std::pair<int32_t, int32_t> LevelUtil::GetEpisodeGameTupleFromLevel(int32_t level) {
    return {GetEpisodeFromLevel(level), GetGameInEpisodeFromLevel(level)};
}

// Returns the id of an episode's level number `game`. For episodes below 1, which don't exist, the result is as if all
// episodes were as long as the latest ones.
int32_t LevelUtil::GetLevelIdFromEpisodeGameTuple(int32_t episode, int32_t game) {
    // Episode 0 has to be handled apart because GetMinLevel would treat it as episode 1. Its game
    // 1 becomes 136 - 20 * 11 = -84, which can't be mistaken for a real level.
    const int32_t first =
        episode >= 1 ? GetMinLevel(episode) : FIRST_MAP20_LEVEL + LEVELS_PER_MAP20 * (episode - FIRST_MAP20_EPISODE);
    // The game isn't checked against the episode's length: game 6 of episode 1 gives level 6,
    // which belongs to episode 2.
    return first + game - 1;
}

std::string LevelUtil::GetRoomIdFromLevel(int32_t level) {
    return Format("{0}_{1}", GetEpisodeFromLevel(level), GetGameInEpisodeFromLevel(level));
}

// Digits build up one number, and the first "_" moves it to the episode and starts again from 0.
// An empty text gives 0 for both.
std::pair<int32_t, int32_t> LevelUtil::ParseEpisodeAndGameString(std::string_view text) {
    std::optional<int32_t> episode;
    int32_t number = 0;
    for (const char character : text) {
        if (character >= '0' && character <= '9')
            number = number * 10 + (character - '0');
        else if (character != '_')
            return {-1, -1};
        else if (!episode)
            episode = std::exchange(number, 0);
    }
    return {episode.value_or(0), number};
}

bool LevelUtil::IsInLevelNewGameplay() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    return MatchGame::GameplayModifierHelper::IsModifierEnabled(MatchGame::GameplayModifierType::TappableBreakers,
                                                                levels ? levels->UpcomingLevel() : nullptr);
}

float LevelUtil::GetGoalsRemaining() {
    const MatchGame::ILevelManager &levels = *Norvex::ServiceRef<MatchGame::ILevelManager>();
    // Leaves early when there is no board to ask or when the division would be by 0. With 12 goals
    // at the start and 3 left, the result is 0.25.
    if (levels.GameStartGoalCount() < 1 || !levels.GetBoardController())
        return 0;
    const auto *goals = levels.GetBoardController()->CurrentBoard()->GetSimulator().GetBlockGoalSet();
    return float(goals->TotalGoalCount()) / float(levels.GameStartGoalCount());
}

int32_t LevelAttemptsHelper::GetCurrentLevelAttemptsForDb() {
    const auto *progression = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    if (!progression || progression->Type() == WorldType::BISCANE_WALK ||
        progression->Type() == WorldType::TIER_CHALLENGE)
        return 1;
    // On the main map, reading the count creates the level's record if there was none.
    return progression->Levels()[progression->CurrentLevel()].Attempts();
}

}
