#include "Game/Configuration/GameConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

void GameConfig::FromObject(const Value &value) {
    Norvex::ConfigReader reader(value);
    reader.Read("maxEpisodes", MaxEpisodes);
    reader.Read("tutorialEnabled", TutorialEnabled);
}

void GameConfig::Describe(TypeDescription<GameConfig> type) { type.Mark(Norvex::ConfigRootAttribute{"game"}); }
DESCRIBED_TYPE(GameConfig, "Tarrowby.GameConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<GameConfig>, "Tarrowby.GameConfigHandler")

}
