/*
 * Looks up the difficulty that a level shows. LevelDifficultyIndicator fetches the loaded
 * configuration from the config service and passes the level number as text to
 * DifficultyIndicator, which picks one of the two maps by the player's current world type.
 */
#include "Game/Configuration/DifficultyMappingConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Numbers.h"
#include "Game/Player/ILevelProgression.h"

namespace Tarrowby {

int32_t DifficultyMappingConfig::LevelDifficultyIndicator(int32_t ownIndicator, int32_t levelNumber) {
    const auto service = Norvex::Services::Config();
    const DifficultyMappingConfig *root = service ? service->Get<DifficultyMappingConfig>() : nullptr;
    // Without the service or the configuration the result is 0. ownIndicator counts only where a
    // configuration is there but has no entry for the level.
    return root ? root->DifficultyIndicator(Foundation::ToText(levelNumber), ownIndicator) : 0;
}

int32_t DifficultyMappingConfig::DifficultyIndicator(const std::string &level, int32_t defaultValue) const {
    // The map is tested first, so the progression is asked only for levels that have an entry in
    // rrIndicators.
    const auto &mapping = rrIndicators.contains(level) && IsRainbowRun() ? rrIndicators : indicators;
    const auto found = mapping.find(level);
    return found == mapping.end() ? defaultValue : found->second;
}

bool DifficultyMappingConfig::IsRainbowRun() {
    const Norvex::ServiceRef<ILevelProgressionManager> progression;
    return progression && progression->Type() == WorldType::RAINBOW_RUN;
}

void DifficultyMappingConfig::FromObject(const Value &value) {
    Norvex::ConfigReader(value).ReadAnew("indicators", indicators).ReadAnew("rrIndicators", rrIndicators);
}

void DifficultyMappingConfig::Describe(TypeDescription<DifficultyMappingConfig> type) {
    type.Mark(Norvex::ConfigRootAttribute{"difficultyMapping"});
}
DESCRIBED_TYPE(DifficultyMappingConfig, "Tarrowby.DifficultyMappingConfig")
DESCRIBED_TYPE(Norvex::ConfigRootHandler<DifficultyMappingConfig>, "Tarrowby.DifficultyMappingConfigHandler")

}
