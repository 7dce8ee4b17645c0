/*
 * Stores and restores the three records of a state manager: the device's tree, the tree that the
 * backend has acknowledged, and the pending update. Setters mark a record dirty, FlushIfDirty asks
 * the persistence to write it, and Persist then clears the mark and builds the entry with
 * ToObject. Recover reads such an entry back and replaces missing values with defaults.
 */
#include "GameServices/state/StateRecords.h"

#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"

namespace gs::state {

// The key of this device's LastHeardTime, the servers' last known time. Saved together with the state, so that the time
// after a restart is never before the state's last change.
static constexpr std::string_view LAST_HEARD_TIME = "time";

// Must come before the first FlushIfDirty of a dirty record, since the handle is null until then.
void StateRecord::Register(persist::Persistence &persistence, std::string_view key) {
    handle = persistence.Register(*this, std::string(key));
}

// Leaves the mark alone: it is cleared in Persist, when the entry is built.
void StateRecord::FlushIfDirty() {
    if (isDirty)
        handle->Persist();
}

Dictionary StateRecord::Persist(const std::string &) {
    isDirty = false;
    return ToObject();
}

void LocalState::SetSocialId(OptionalText value) {
    sid.SetId(std::move(value));
    MarkDirty();
}

// Compares first, so that setting the same value again causes no write.
void LocalState::SetChosen(bool value) {
    if (value != isChosen)
        Write(isChosen, value);
}

bool LocalState::IsSound(const Dictionary &data) const { return bool(DictionaryAt(data, TREE)); }

// Assigns the fields directly, so a record that was just read is not dirty. The social id is
// different: SetId marks it as not yet sent, even though it comes from storage.
void LocalState::Recover(const std::string &, uint32_t, const Dictionary &data) {
    sid.SetId(Lenient<std::string>(data, "sid"));
    state = DictionaryAt(data, TREE);
    stateVersion = Lenient<std::string>(data, "sv");
    isChosen = Lenient<bool>(data, CHOSEN).value_or(false);
    LastHeardTime::Restore(Lenient<int64_t>(data, LAST_HEARD_TIME));
}

Dictionary LocalState::ToObject() const {
    const Dictionary entry{{"sid", ToValue(sid.Id())}, {TREE, state}, {"sv", ToValue(stateVersion)}};
    // Written only when true; Recover takes a missing key as false.
    if (isChosen)
        entry.Set(CHOSEN, true);
    if (const std::optional<int64_t> time = LastHeardTime::Get())
        entry.Set(LAST_HEARD_TIME, *time);
    return entry;
}

void BaseState::SetServerIsSocialConnected(bool value) {
    if (value != serverIsSocialConnected)
        Write(serverIsSocialConnected, value);
}

void BaseState::KeepFormer() { Write(former, Dictionary{{TREE, state}, {VERSION, ToValue(stateVersion)}}); }

void BaseState::ForgetFormer() {
    if (former)
        Write(former, Dictionary(nullptr));
}

// Example: the tree of version "7" was kept, and "8" has replaced it here. If LocalState still has
// "7" at the next start, the kept tree and its version come back. If LocalState has "8", nothing
// matches and the current tree stays.
void BaseState::ReturnTo(const std::string &version) {
    if (!DictionaryAt(former, TREE) || Lenient<std::string>(former, VERSION) != version)
        return;
    // Both values must be taken before ForgetFormer, which drops the tree they come from.
    SetState(DictionaryAt(former, TREE));
    SetStateVersion(version);
    ForgetFormer();
}

void BaseState::Recover(const std::string &, uint32_t, const Dictionary &data) {
    state = DictionaryAt(data, TREE);
    // Stays nullopt if the entry has no version, and IsTreeOf then accepts any version for this
    // tree.
    stateVersion = Lenient<std::string>(data, VERSION);
    former = DictionaryAt(data, FORMER);
    serverIsSocialConnected = Lenient<bool>(data, "ssc").value_or(false);
}

Dictionary BaseState::ToObject() const {
    const Dictionary entry{{TREE, state}, {"ssc", serverIsSocialConnected}, {VERSION, ToValue(stateVersion)}};
    if (former)
        entry.Set(FORMER, former);
    return entry;
}

void ServerUpdateState::SetChosen(bool value) {
    if (value != isChosen)
        Write(isChosen, value);
}

// Leaves the request counter and the chosen mark as they are.
void ServerUpdateState::BeginAnew() {
    SetStateDataSending(nullptr);
    SetSendFullUpdate(true);
}

void ServerUpdateState::Recover(const std::string &, uint32_t, const Dictionary &data) {
    const Value sending = ValueAt(data, "sds");
    sendFullUpdate = Lenient<bool>(data, "sfu").value_or(false);
    // Anything but a list or a dictionary counts as no pending update.
    stateDataSending = sending.IsList() || sending.IsDictionary() ? sending : Value();
    requestCounter = Lenient<int32_t>(data, "req").value_or(0);
    isChosen = Lenient<bool>(data, LocalState::CHOSEN).value_or(false);
}

Dictionary ServerUpdateState::ToObject() const {
    const Dictionary entry{{"sfu", sendFullUpdate}, {"sds", stateDataSending}, {"req", requestCounter}};
    if (isChosen)
        entry.Set(LocalState::CHOSEN, true);
    return entry;
}

}
