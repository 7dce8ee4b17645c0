#include "Game/Achievements/BlockSwapperModel.h"

#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BlockSwapperModel::InitializeServices() {
    BaseAchievementModel::InitializeServices();
    const auto definitions = GetComponents<BlockRemappingDefinition>();
    const auto named = std::ranges::find_if(definitions, [&](const BlockRemappingDefinition *definition) {
        return definition->Name().find(blockRemappingDefinitionName()) != std::string::npos;
    });
    if (!definitions.empty())
        blockRemappingDefinition = named != definitions.end() ? *named : definitions.front();
}

void BlockSwapperModel::AddEventListeners() {
    BaseAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &BlockSwapperModel::OnLevelLoad);
}

void BlockSwapperModel::OnLevelLoad() {
    if (blockRemappingDefinition)
        blockRemappingDefinition->RemapGroup().Register(
            Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->CurrentBoard()->Board());
}

void BlockRemappingDefinition::Describe(TypeDescription<BlockRemappingDefinition> type) {
    type.Base<DataAsset>().Fields<&BlockRemappingDefinition::remapGroup>();
}
void BlockSwapperModel::Describe(TypeDescription<BlockSwapperModel> type) { type.Base<BaseAchievementModel>(); }
DESCRIBED_TYPE(BlockRemappingDefinition, "Tarrowby.BlockRemappingDefinition")
DESCRIBED_TYPE(BlockSwapperModel, "Tarrowby.BlockSwapperModel")

}
