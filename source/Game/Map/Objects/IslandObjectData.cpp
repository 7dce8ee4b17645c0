/*
 * Lists the fields of each island record for the type descriptions. The object type isn't among
 * them, because each record class returns it as a constant.
 */
#include "Game/Map/Objects/IslandObjectData.h"

#include "Game/Levels/LevelDefinition.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A field added to the record must be added to this list too, or the description won't know it.
void IslandLevelButtonData::Describe(TypeDescription<IslandLevelButtonData> type) {
    using Self = IslandLevelButtonData;
    type.Fields<&Self::LevelID, &Self::Difficulty, &Self::LevelDefinition, &Self::TransformData>();
}

void IslandDotData::Describe(TypeDescription<IslandDotData> type) {
    using Self = IslandDotData;
    type.Fields<&Self::DotID, &Self::IsInvisible, &Self::LevelID, &Self::TransformData>();
}

void LandingPadData::Describe(TypeDescription<LandingPadData> type) { type.Fields<&LandingPadData::TransformData>(); }

void IslandCloudData::Describe(TypeDescription<IslandCloudData> type) {
    type.Fields<&IslandCloudData::TransformData>();
}

void IslandAirshipData::Describe(TypeDescription<IslandAirshipData> type) { type.Fields<&IslandAirshipData::Scale>(); }

// Size and offset are described separately, since this record has no full transform.
void BiscaneWalkPointerData::Describe(TypeDescription<BiscaneWalkPointerData> type) {
    type.Fields<&BiscaneWalkPointerData::Scale, &BiscaneWalkPointerData::Offset>();
}

}
