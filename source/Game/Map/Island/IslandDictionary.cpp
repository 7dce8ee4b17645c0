#include "Game/Map/Island/IslandDictionary.h"

#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void IslandDictionary::Initialize() {
    for (const IslandHeader &header : islandHeaders)
        headers.try_emplace({header.worldType, header.islandID}, &header);
}

IslandDictionary::Headers
IslandDictionary::FindIslandHeader(const std::function<bool(const IslandHeader &)> &predicate) const {
    Headers found;
    for (const IslandHeader &header : islandHeaders) {
        if (predicate(header))
            found.push_back(&header);
    }
    return found;
}

const IslandDictionary::IslandHeader *IslandDictionary::GetIslandHeader(int32_t worldType, int32_t islandID) const {
    const auto found = headers.find({worldType, islandID});
    return found != headers.end() ? found->second : nullptr;
}

IslandDictionary::Headers IslandDictionary::GetIslandHeaders(int32_t worldType) const {
    return FindIslandHeader([=](const IslandHeader &header) {
        return header.worldType == worldType &&
               (worldType != WorldType::DEFAULT || header.islandID <= Norvex::ServiceRef<User>()->MaxEpisode());
    });
}

void IslandDictionary::IslandHeader::Describe(TypeDescription<IslandHeader> type) {
    type.Field<&IslandHeader::islandID>("islandID")
        .Field<&IslandHeader::worldType>("worldType")
        .Field<&IslandHeader::islandDefinition>("islandDefinition")
        .Field<&IslandHeader::islandNameKey>("islandNameKey")
        .Field<&IslandHeader::smallIslandSprite>("smallIslandSprite");
}
void IslandDictionary::Describe(TypeDescription<IslandDictionary> type) {
    type.Base<DataAsset>().Field<&IslandDictionary::islandHeaders>("islandHeaders");
}
void IslandDictionarySettings::IslandReferenceSettings::Describe(TypeDescription<IslandReferenceSettings> type) {
    type.Field<&IslandReferenceSettings::Type>("Type")
        .Field<&IslandReferenceSettings::IslandSmallSpriteNameFormat>("IslandSmallSpriteNameFormat")
        .Field<&IslandReferenceSettings::IslandNameFormat>("IslandNameFormat");
}
void IslandDictionarySettings::Describe(TypeDescription<IslandDictionarySettings> type) {
    type.Base<DataAsset>()
        .Field<&IslandDictionarySettings::islandDictionaryPath>("islandDictionaryPath")
        .Field<&IslandDictionarySettings::islandSmallMapPath>("islandSmallMapPath")
        .Field<&IslandDictionarySettings::islandReferenceSettings>("islandReferenceSettings");
}
DESCRIBED_TYPE(IslandDictionary, "Tarrowby.IslandDictionary")
DESCRIBED_TYPE(IslandDictionarySettings, "Tarrowby.IslandDictionarySettings")

}
