/*
 * Looks up and edits the members of a test device group, and maps the group's fields to the
 * service's key names. Every query and edit goes through GetIdentifierList, so the choice of list
 * is made in one place. Null lists read as empty, and nothing here creates a list.
 */
#include "TavroSdk/Records/TavroDeviceGroup.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Kelvane::TavroSdk {

// The default case covers Device and any value outside the enum. Only the returned handle is
// const: the edit methods change the list behind it.
const TextList &TavroDeviceGroup::GetIdentifierList(IdentifierType type) const {
    switch (type) {
    case IdentifierType::Ostrel:
        return Ostrels;
    case IdentifierType::PlayerId:
        return PlayerIds;
    case IdentifierType::ClientId:
        return ClientIds;
    default:
        return Devices;
    }
}

// An exact, case-sensitive match. An empty identifier is never a member, even if the list holds
// one.
bool TavroDeviceGroup::ContainsIdentifier(IdentifierType type, std::string_view identifier) const {
    return !identifier.empty() && std::ranges::count(OrEmpty(GetIdentifierList(type)), identifier) > 0;
}

bool TavroDeviceGroup::AddIdentifier(IdentifierType type, std::string_view identifier) {
    const TextList &list = GetIdentifierList(type);
    // Null must be ruled out before the list is written to, because ContainsIdentifier merely
    // reports false for it.
    if (identifier.empty() || !list || ContainsIdentifier(type, identifier))
        return false;
    list->emplace_back(identifier);
    return true;
}

bool TavroDeviceGroup::RemoveIdentifier(IdentifierType type, std::string_view identifier) {
    if (!ContainsIdentifier(type, identifier))
        return false;
    // ContainsIdentifier has just proved that the list isn't null and that the search will
    // succeed, so neither needs another check. Only the first match is erased.
    std::vector<std::string> &list = *GetIdentifierList(type);
    list.erase(std::ranges::find(list, identifier));
    return true;
}

// Counts entries, not distinct identifiers: one that stands in two lists counts twice.
int32_t TavroDeviceGroup::GetTotalIdentifierCount() const {
    size_t count = 0;
    for (const TextList *list : {&ClientIds, &Devices, &Ostrels, &PlayerIds})
        count += OrEmpty(*list).size();
    return int32_t(count);
}

void TavroDeviceGroup::ModifiersForcedAllowed::Describe(TypeDescription<ModifiersForcedAllowed> type) {
    type.Field<&ModifiersForcedAllowed::Modifications>("modifications")
        .Field<&ModifiersForcedAllowed::Abtests>("abtests");
}
// Here "abtests" is a plain list of ids, while the forced and allowed kind maps each id to a
// variant.
void TavroDeviceGroup::ModifiersBlocked::Describe(TypeDescription<ModifiersBlocked> type) {
    type.Field<&ModifiersBlocked::Modifications>("modifications").Field<&ModifiersBlocked::Abtests>("abtests");
}

void TavroDeviceGroup::Describe(TypeDescription<TavroDeviceGroup> type) {
    type.Field<&TavroDeviceGroup::Id>("id")
        .Field<&TavroDeviceGroup::GameId>("gameId")
        .Field<&TavroDeviceGroup::Name>("name")
        .Field<&TavroDeviceGroup::Description>("description")
        .Field<&TavroDeviceGroup::Tags>("tags")
        .Field<&TavroDeviceGroup::ClientIds>("clientIds")
        .Field<&TavroDeviceGroup::Devices>("devices")
        .Field<&TavroDeviceGroup::Ostrels>("ostrels")
        .Field<&TavroDeviceGroup::PlayerIds>("playerIds")
        .Field<&TavroDeviceGroup::Forced>("forced")
        .Field<&TavroDeviceGroup::Allowed>("allowed")
        .Field<&TavroDeviceGroup::Blocked>("blocked")
        .Field<&TavroDeviceGroup::CreatedAt>("createdAt")
        .Field<&TavroDeviceGroup::CreatedBy>("createdBy")
        .Field<&TavroDeviceGroup::UpdatedAt>("updatedAt")
        .Field<&TavroDeviceGroup::UpdatedBy>("updatedBy");
}

DESCRIBED_ENUM(TavroDeviceGroup::IdentifierType, "Kelvane.TavroSdk.TavroDeviceGroup.IdentifierType",
               {"Ostrel", TavroDeviceGroup::IdentifierType::Ostrel},
               {"PlayerId", TavroDeviceGroup::IdentifierType::PlayerId},
               {"ClientId", TavroDeviceGroup::IdentifierType::ClientId},
               {"Device", TavroDeviceGroup::IdentifierType::Device})

}
