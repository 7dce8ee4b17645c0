#include "Game/Levels/LevelDataPayload.h"

#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

int32_t ILevelDataPayload::DifficultyIndicator() const {
    const LevelDefinition *level = GetLevelDefinition();
    return DifficultyMappingConfig::LevelDifficultyIndicator(level ? level->modelPrototype.difficultyIndicator : 0,
                                                             CurrentLevel());
}

LevelDataPayload::LevelDataPayload(User &user)
    : levelProgressionManager(*user.GetComponent<ILevelProgressionManager>()) {}

int32_t LevelDataPayload::CurrentLevel() const { return levelProgressionManager.CurrentLevel(); }

void LevelDataPayload::SetCurrentLevel(int32_t level) {
    levelProgressionManager.SetCurrentLevel(level);
    unlockedLevel = levelProgressionManager.UnlockedLevel();
}

void LevelDataPayload::Describe(TypeDescription<LevelDataPayload> type) {
    type.Interface<ILevelDataPayload>().Constructor<User &>();
}
DESCRIBED_TYPE(LevelDataPayload, "Tarrowby.LevelDataPayload")

void LevelDataPayloadInstaller::Describe(TypeDescription<LevelDataPayloadInstaller> type) {
    type.Base<AbstractServiceInstaller<ILevelDataPayload, LevelDataPayload>>();
}
DESCRIBED_TYPE(LevelDataPayloadInstaller, "Tarrowby.LevelDataPayloadInstaller")

}
