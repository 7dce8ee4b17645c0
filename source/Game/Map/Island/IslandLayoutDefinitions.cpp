#include "Game/Map/Island/IslandLayoutDefinitions.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EpisodeHeaderDefinition::Describe(TypeDescription<EpisodeHeaderDefinition> type) {
    type.Base<DataAsset>()
        .Field<&EpisodeHeaderDefinition::worldType>("worldType")
        .Field<&EpisodeHeaderDefinition::mapId>("mapId")
        .Field<&EpisodeHeaderDefinition::levelIds>("levelIds");
}

void IslandLayoutData::Describe(TypeDescription<IslandLayoutData> type) {
    type.Field<&IslandLayoutData::IslandID>("IslandID").Field<&IslandLayoutData::IslandSprite>("IslandSprite");
}

void LevelBackgroundData::Describe(TypeDescription<LevelBackgroundData> type) {
    type.Field<&LevelBackgroundData::Scale>("Scale").Field<&LevelBackgroundData::Position>("Position");
}

void IslandLayoutDefinition::Describe(TypeDescription<IslandLayoutDefinition> type) {
    type.Base<DataAsset>()
        .Field<&IslandLayoutDefinition::LegacyLayout>("LegacyLayout")
        .Field<&IslandLayoutDefinition::IslandHeader>("IslandHeader")
        .Field<&IslandLayoutDefinition::IslandLayout>("IslandLayout")
        .Field<&IslandLayoutDefinition::LevelBackground>("LevelBackground");
}

void DefaultIslandLayoutDefinition::Describe(TypeDescription<DefaultIslandLayoutDefinition> type) {
    type.Base<IslandLayoutDefinition>()
        .Field<&DefaultIslandLayoutDefinition::airship>("airship")
        .Field<&DefaultIslandLayoutDefinition::LandingPad>("LandingPad")
        .Field<&DefaultIslandLayoutDefinition::IslandButtons>("IslandButtons")
        .Field<&DefaultIslandLayoutDefinition::IslandDots>("IslandDots")
        .Field<&DefaultIslandLayoutDefinition::IslandClouds>("IslandClouds");
}

void BiscaneWalkIslandLayoutDefinition::Describe(TypeDescription<BiscaneWalkIslandLayoutDefinition> type) {
    type.Base<IslandLayoutDefinition>()
        .Field<&BiscaneWalkIslandLayoutDefinition::biscaneWalkPointer>("biscaneWalkPointer")
        .Field<&BiscaneWalkIslandLayoutDefinition::IslandButtons>("IslandButtons");
}

void RainbowRunIslandLayoutDefinition::Describe(TypeDescription<RainbowRunIslandLayoutDefinition> type) {
    type.Base<IslandLayoutDefinition>()
        .Field<&RainbowRunIslandLayoutDefinition::airship>("airship")
        .Field<&RainbowRunIslandLayoutDefinition::IslandButtons>("IslandButtons")
        .Field<&RainbowRunIslandLayoutDefinition::IslandDots>("IslandDots");
}

DESCRIBED_TYPE(EpisodeHeaderDefinition, "Tarrowby.EpisodeHeaderDefinition")
DESCRIBED_TYPE(IslandLayoutDefinition, "Tarrowby.IslandLayoutDefinition")
DESCRIBED_TYPE(DefaultIslandLayoutDefinition, "Tarrowby.DefaultIslandLayoutDefinition")
DESCRIBED_TYPE(BiscaneWalkIslandLayoutDefinition, "Tarrowby.BiscaneWalkIslandLayoutDefinition")
DESCRIBED_TYPE(RainbowRunIslandLayoutDefinition, "Tarrowby.RainbowRunIslandLayoutDefinition")

}
