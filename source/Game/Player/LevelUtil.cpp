#include "Game/Player/LevelUtil.h"

#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include <algorithm>
#include <iterator>

namespace Tarrowby {

namespace {

// Episodes of one length, from the first of them on.
struct Stretch {
    int32_t firstEpisode;
    int32_t firstLevel;
    int32_t levelsPerEpisode;
};
constexpr Stretch STRETCHES[] = {{1, 1, 5}, {2, 6, 10}, {3, 16, 15}, {11, 136, 20}};

const Stretch &Find(int32_t Stretch::*first, int32_t number) {
    const Stretch *const next = std::ranges::upper_bound(STRETCHES, number, {}, first);
    return next == STRETCHES ? *next : *std::prev(next);
}

}

int32_t LevelUtil::GetEpisodeFromLevel(int32_t level) {
    const Stretch &stretch = Find(&Stretch::firstLevel, level);
    return stretch.firstEpisode + std::max(0, level - stretch.firstLevel) / stretch.levelsPerEpisode;
}

std::pair<int32_t, int32_t> LevelUtil::GetEpisodeLevelRange(int32_t episode) {
    const Stretch &stretch = Find(&Stretch::firstEpisode, episode);
    const int32_t first = stretch.firstLevel + std::max(0, episode - stretch.firstEpisode) * stretch.levelsPerEpisode;
    return {first, first + stretch.levelsPerEpisode - 1};
}

bool LevelUtil::IsInLevelNewGameplay() {
    return MatchGame::GameplayModifierHelper::IsModifierEnabled(MatchGame::GameplayModifierType::TappableBreakers);
}

}
