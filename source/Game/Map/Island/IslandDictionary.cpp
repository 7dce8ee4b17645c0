/*
 * Finds island headers by key or by a condition. The headers themselves stay in one vector, while
 * the map and the returned lists hold pointers into it, so the vector must not change while these
 * are in use. Initialize has to run before GetIslandHeader can find anything, but the searches by
 * condition read the vector directly.
 */
#include "Game/Map/Island/IslandDictionary.h"

#include "Game/Player/ILevelProgression.h"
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
        // With MaxEpisode() at 3, islands 1 to 3 of the main map pass and 4 doesn't. For other
        // worlds the User service isn't asked at all.
        return header.worldType == worldType &&
               (worldType != WorldType::DEFAULT || header.islandID <= Norvex::ServiceRef<User>()->MaxEpisode());
    });
}

void IslandDictionary::IslandHeader::Describe(TypeDescription<IslandHeader> type) {
    type.Fields<&IslandHeader::islandID, &IslandHeader::worldType, &IslandHeader::islandDefinition,
                &IslandHeader::islandNameKey, &IslandHeader::smallIslandSprite>();
}
// The map isn't described, since Initialize derives it from the list.
void IslandDictionary::Describe(TypeDescription<IslandDictionary> type) {
    type.Base<DataAsset>().Fields<&IslandDictionary::islandHeaders>();
}
void IslandDictionarySettings::IslandReferenceSettings::Describe(TypeDescription<IslandReferenceSettings> type) {
    using Self = IslandReferenceSettings;
    type.Fields<&Self::Type, &Self::IslandSmallSpriteNameFormat, &Self::IslandNameFormat>();
}
void IslandDictionarySettings::Describe(TypeDescription<IslandDictionarySettings> type) {
    type.Base<DataAsset>()
        .Fields<&IslandDictionarySettings::islandDictionaryPath, &IslandDictionarySettings::islandSmallMapPath,
                &IslandDictionarySettings::islandReferenceSettings>();
}
DESCRIBED_TYPE(IslandDictionary, "Tarrowby.IslandDictionary")
DESCRIBED_TYPE(IslandDictionarySettings, "Tarrowby.IslandDictionarySettings")

}
