/*
 * Picks one remapping definition from the achievement's components while services are set up, and
 * applies it again after each LevelLoadComplete. Without a definition, loading a level changes
 * nothing.
 */
#include "Game/Achievements/BlockSwapperModel.h"

#include "MatchGame/Levels/LevelEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BlockSwapperModel::InitializeServices() {
    BaseAchievementModel::InitializeServices();
    const auto definitions = GetComponents<BlockRemappingDefinition>();
    const auto named = std::ranges::find_if(definitions, [&](const BlockRemappingDefinition *definition) {
        // A partial match is enough: with the default setting, a definition named
        // "RainbowComboBlockRemappingB" would fit too.
        return definition->Name().find(blockRemappingDefinitionName()) != std::string::npos;
    });
    // With no definitions the pointer stays null, which OnLevelLoad checks.
    if (!definitions.empty())
        blockRemappingDefinition = named != definitions.end() ? *named : definitions.front();
}

void BlockSwapperModel::AddEventListeners() {
    BaseAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &BlockSwapperModel::OnLevelLoad);
}

void BlockSwapperModel::OnLevelLoad() {
    if (blockRemappingDefinition)
        blockRemappingDefinition->Apply();
}

void BlockSwapperModel::Describe(TypeDescription<BlockSwapperModel> type) { type.Base<BaseAchievementModel>(); }
DESCRIBED_TYPE(BlockSwapperModel, "Tarrowby.BlockSwapperModel")

}
