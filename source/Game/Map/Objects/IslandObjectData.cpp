#include "Game/Map/Objects/IslandObjectData.h"

#include "Game/Levels/LevelDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void IslandLevelButtonData::Describe(TypeDescription<IslandLevelButtonData> type) {
    type.Field<&IslandLevelButtonData::LevelID>("LevelID")
        .Field<&IslandLevelButtonData::Difficulty>("Difficulty")
        .Field<&IslandLevelButtonData::LevelDefinition>("LevelDefinition")
        .Field<&IslandLevelButtonData::TransformData>("TransformData");
}

void IslandDotData::Describe(TypeDescription<IslandDotData> type) {
    type.Field<&IslandDotData::DotID>("DotID")
        .Field<&IslandDotData::IsInvisible>("IsInvisible")
        .Field<&IslandDotData::LevelID>("LevelID")
        .Field<&IslandDotData::TransformData>("TransformData");
}

void LandingPadData::Describe(TypeDescription<LandingPadData> type) {
    type.Field<&LandingPadData::TransformData>("TransformData");
}

void IslandCloudData::Describe(TypeDescription<IslandCloudData> type) {
    type.Field<&IslandCloudData::TransformData>("TransformData");
}

void IslandAirshipData::Describe(TypeDescription<IslandAirshipData> type) {
    type.Field<&IslandAirshipData::Scale>("Scale");
}

void BiscaneWalkPointerData::Describe(TypeDescription<BiscaneWalkPointerData> type) {
    type.Field<&BiscaneWalkPointerData::Scale>("Scale").Field<&BiscaneWalkPointerData::Offset>("Offset");
}

}
