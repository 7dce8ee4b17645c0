/*
 * Keeps the backend's description of this client, merges it into one map for readers, and
 * exchanges it through out-of-band messages. A stored description is recovered first and serves
 * until the backend's first answer replaces it. Each answer is saved before listeners are told.
 */
#include "GameServices/services/ServerInformationService.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

namespace gs::services {

Dictionary LocalServerInformationService::Cohort() const { return DictionaryAt(description, "cohort"); }

Dictionary LocalServerInformationService::GetMap() const {
    const Dictionary map;
    // A missing, unreadable or empty id is left out, so readers can test for the entry alone.
    if (const std::string id = Lenient<std::string>(description, "clientId").value_or(""); !id.empty())
        map.Set("clientId", id);
    // A null cohort counts as empty. The order decides clashes: a cohort entry replaces "clientId"
    // above, and a positive "installTs" below replaces a cohort entry of that name.
    for (const auto &[name, value] : Cohort() ? Cohort() : Dictionary())
        map.Set(name, value);
    if (const int64_t installedAt = Lenient<int64_t>(description, "installTs").value_or(0); installedAt > 0)
        map.Set("installTs", installedAt);
    return map;
}

// Needs the handle that OnConstructed() creates. In the subclass, the next answer replaces the
// whole description and with it the value set here.
void LocalServerInformationService::SetIdentifier(std::string_view name, const Value &value) {
    if (ValueAt(description, name) == value)
        return;
    // Recover() can leave the description null if the stored "d" is no dictionary.
    if (!description)
        description = Dictionary();
    description.Set(name, value);
    handle->Persist();
}

void LocalServerInformationService::Recover(const std::string &, uint32_t, const Dictionary &stored) {
    if (stored.Has("d"))
        description = DictionaryAt(stored, "d");
}

void LocalServerInformationService::Describe(TypeDescription<LocalServerInformationService> type) {
    type.Constructor<persist::Persistence &>();
}
DESCRIBED_TYPE(LocalServerInformationService, "gs.services.LocalServerInformationService")

void ServerInformationService::OnConstructed() {
    // The base class comes first, as it creates the handle that OobProcessResponse() uses.
    LocalServerInformationService::OnConstructed();
    oob.Register("i", *this);
}

Value ServerInformationService::OobBuildRequest() {
    if (bootstrap)
        return Dictionary{{"force", true}};
    // With ackVersion at its initial -1 and version 7, this sends {"a": 7}; null is returned if
    // the two are equal.
    return ackVersion == version ? nullptr : Dictionary{{"a", version}};
}

void ServerInformationService::OobProcessResponse(const Value &payload) {
    // Both members are read before the description changes, so an error thrown by either read
    // keeps the old description and leaves bootstrap set.
    const auto received = data::Data::Get<Dictionary>(payload, "d");
    version = data::Data::Get<int32_t>(payload, "v");
    description = received;
    bootstrap = false;
    handle->Persist();
    RaiseInformationChanged();
}

void ServerInformationService::Recover(const std::string &, uint32_t, const Dictionary &stored) {
    const auto storedAck = Lenient<int32_t>(stored, "a");
    const auto storedVersion = Lenient<int32_t>(stored, "v");
    // An entry with only "d", as the base class writes it, is ignored and the defaults stay.
    if (!storedAck || !storedVersion)
        return;
    description = DictionaryAt(stored, "d");
    ackVersion = *storedAck;
    version = *storedVersion;
}

void ServerInformationService::Describe(TypeDescription<ServerInformationService> type) {
    type.Constructor<oob::OOBManager &, persist::Persistence &>();
}
DESCRIBED_TYPE(ServerInformationService, "gs.services.ServerInformationService")

void NullServerInformationService::Describe(TypeDescription<NullServerInformationService>) {}
DESCRIBED_TYPE(NullServerInformationService, "gs.services.NullServerInformationService")

}
