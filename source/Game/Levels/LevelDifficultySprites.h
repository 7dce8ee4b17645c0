#pragma once

#include "Foundation/Types.h"
#include "Hostside/Drawing/Sprite.h"

#include <algorithm>
#include <vector>

// Pictures that designers choose for each difficulty (see MatchGame::LevelDifficulty).
namespace Tarrowby {

struct LevelDifficultySpriteMapping {
    int32_t LevelDifficulty = 0;
    Ref<Hostside::Sprite> Sprite;

    static void Describe(TypeDescription<LevelDifficultySpriteMapping> type);
};

struct LevelDifficultyMultiSpriteMapping {
    int32_t LevelDifficulty = 0;
    std::vector<Ref<Sprite>> Sprites;

    static void Describe(TypeDescription<LevelDifficultyMultiSpriteMapping> type);
};

// The first mapping for this difficulty, or null.
template <typename Mapping>
const Mapping *FindForDifficulty(const std::vector<Mapping> &mappings, int32_t difficulty) {
    const auto found = std::ranges::find(mappings, difficulty, &Mapping::LevelDifficulty);
    return found == mappings.end() ? nullptr : &*found;
}

}
