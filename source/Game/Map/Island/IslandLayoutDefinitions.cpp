/*
 * Lists the fields of the island layout assets and of the records inside them, for the type
 * description system. Each asset names its direct base, so a derived layout adds its own fields to
 * those that IslandLayoutDefinition lists. IslandLayoutData and LevelBackgroundData have no base;
 * they are the types of two fields of the layout asset.
 */
#include "Game/Map/Island/IslandLayoutDefinitions.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EpisodeHeaderDefinition::Describe(TypeDescription<EpisodeHeaderDefinition> type) {
    using Self = EpisodeHeaderDefinition;
    type.Base<DataAsset>().Fields<&Self::worldType, &Self::mapId, &Self::levelIds>();
}

void IslandLayoutData::Describe(TypeDescription<IslandLayoutData> type) {
    type.Fields<&IslandLayoutData::IslandID, &IslandLayoutData::IslandSprite>();
}

void LevelBackgroundData::Describe(TypeDescription<LevelBackgroundData> type) {
    type.Fields<&LevelBackgroundData::Scale, &LevelBackgroundData::Position>();
}

void IslandLayoutDefinition::Describe(TypeDescription<IslandLayoutDefinition> type) {
    type.Base<DataAsset>()
        .Fields<&IslandLayoutDefinition::LegacyLayout, &IslandLayoutDefinition::IslandHeader,
                &IslandLayoutDefinition::IslandLayout, &IslandLayoutDefinition::LevelBackground>();
}

void DefaultIslandLayoutDefinition::Describe(TypeDescription<DefaultIslandLayoutDefinition> type) {
    using Self = DefaultIslandLayoutDefinition;
    // The base here is IslandLayoutDefinition rather than DataAsset, which brings in the header
    // reference, island sprite and background without listing them again.
    type.Base<IslandLayoutDefinition>()
        .Fields<&Self::airship, &Self::LandingPad, &Self::IslandButtons, &Self::IslandDots, &Self::IslandClouds>();
}

void BiscaneWalkIslandLayoutDefinition::Describe(TypeDescription<BiscaneWalkIslandLayoutDefinition> type) {
    using Self = BiscaneWalkIslandLayoutDefinition;
    // IslandButtons is a member of each derived class, not of the base, so each derived class has
    // to list it itself.
    type.Base<IslandLayoutDefinition>().Fields<&Self::biscaneWalkPointer, &Self::IslandButtons>();
}

void RainbowRunIslandLayoutDefinition::Describe(TypeDescription<RainbowRunIslandLayoutDefinition> type) {
    using Self = RainbowRunIslandLayoutDefinition;
    type.Base<IslandLayoutDefinition>().Fields<&Self::airship, &Self::IslandButtons, &Self::IslandDots>();
}

// The quoted names are written out apart from the classes, so renaming a class does not change
// them. The two plain structs have no entry here.
DESCRIBED_TYPE(EpisodeHeaderDefinition, "Tarrowby.EpisodeHeaderDefinition")
DESCRIBED_TYPE(IslandLayoutDefinition, "Tarrowby.IslandLayoutDefinition")
DESCRIBED_TYPE(DefaultIslandLayoutDefinition, "Tarrowby.DefaultIslandLayoutDefinition")
DESCRIBED_TYPE(BiscaneWalkIslandLayoutDefinition, "Tarrowby.BiscaneWalkIslandLayoutDefinition")
DESCRIBED_TYPE(RainbowRunIslandLayoutDefinition, "Tarrowby.RainbowRunIslandLayoutDefinition")

}
