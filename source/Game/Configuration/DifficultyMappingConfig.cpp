#include "Game/Configuration/DifficultyMappingConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Numbers.h"
#include "Game/Player/LevelProgression.h"

namespace Tarrowby {

int32_t DifficultyMappingConfig::LevelDifficultyIndicator(int32_t ownIndicator, int32_t levelNumber) {
    const auto service = Norvex::Services::Config();
    const DifficultyMappingConfig *root = service ? service->Get<DifficultyMappingConfig>() : nullptr;
    if (!root)
        return 0;
    const Norvex::ServiceRef<ILevelProgressionManager> progression;
    const bool isRainbowRun = progression && progression->Type() == WorldType::RAINBOW_RUN;
    const std::map<std::string, int32_t> &mapping = isRainbowRun ? root->rrIndicators : root->indicators;
    const auto found = mapping.find(Foundation::ToText(levelNumber));
    return found == mapping.end() ? ownIndicator : found->second;
}

void DifficultyMappingConfig::FromObject(const Value &value) {
    if (const Norvex::ConfigReader reader{value})
        reader.Read("indicators", indicators).Read("rrIndicators", rrIndicators);
}

void DifficultyMappingConfig::Describe(TypeDescription<DifficultyMappingConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"difficultyMapping"});
}
DESCRIBED_TYPE(DifficultyMappingConfig, "Tarrowby.DifficultyMappingConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<DifficultyMappingConfig>, "Tarrowby.DifficultyMappingConfigHandler")

}
