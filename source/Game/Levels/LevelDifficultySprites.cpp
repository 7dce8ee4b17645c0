/*
 * Describes the fields of both mappings, so that a difficulty can be given one picture in the
 * first type and a list of them in the second.
 */
#include "Game/Levels/LevelDifficultySprites.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LevelDifficultySpriteMapping::Describe(TypeDescription<LevelDifficultySpriteMapping> type) {
    type.Fields<&LevelDifficultySpriteMapping::LevelDifficulty, &LevelDifficultySpriteMapping::Sprite>();
}

void LevelDifficultyMultiSpriteMapping::Describe(TypeDescription<LevelDifficultyMultiSpriteMapping> type) {
    type.Fields<&LevelDifficultyMultiSpriteMapping::LevelDifficulty, &LevelDifficultyMultiSpriteMapping::Sprites>();
}

}
