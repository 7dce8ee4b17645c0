#include "Game/Levels/LevelDifficultySprites.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void LevelDifficultySpriteMapping::Describe(TypeDescription<LevelDifficultySpriteMapping> type) {
    type.Field<&LevelDifficultySpriteMapping::LevelDifficulty>("LevelDifficulty")
        .Field<&LevelDifficultySpriteMapping::Sprite>("Sprite");
}

void LevelDifficultyMultiSpriteMapping::Describe(TypeDescription<LevelDifficultyMultiSpriteMapping> type) {
    type.Field<&LevelDifficultyMultiSpriteMapping::LevelDifficulty>("LevelDifficulty")
        .Field<&LevelDifficultyMultiSpriteMapping::Sprites>("Sprites");
}

}
