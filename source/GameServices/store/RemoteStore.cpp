/*
 * Mirrors a dictionary that the backend holds and sends it only the differences. OnBootstrap
 * delivers the first state; afterwards ScheduleFlush starts a timer, Flush compares the values
 * with storePersisted, and Send posts the delta. While storeForFlush is set, a state is on its way
 * and no other flush starts. OnAnswer matches each answer to its request, takes over the backend's
 * changes and version, and then schedules a confirmation, a ping or the next flush.
 */
#include "GameServices/store/RemoteStore.h"

#include "CommonSdk/Utils/StringUtils.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"

namespace gs::store {

using data::Data;

static std::string RemoteKeyOf(const Dictionary &descriptor) {
    // An empty remoteStoreKey counts as missing and falls back to socialId. With neither, the
    // constructor throws.
    if (const OptionalText key = Lenient<std::string>(descriptor, "remoteStoreKey"); key && !key->empty())
        return *key;
    if (const OptionalText socialId = Lenient<std::string>(descriptor, "socialId"))
        return *socialId;
    throw APIError("Missing socialId in API descriptor");
}

RemoteStore::RemoteStore(const environment::Environment &env, system::SystemServices &sys, connection::Connection &conn,
                         debug::Debug *debug)
    : AbstractStore(sys, env, debug), conn(conn), remoteKey(RemoteKeyOf(env.StartupInfo())), currentFlush(sys),
      confirmation(sys), ping(sys) {}

void RemoteStore::OnBootstrap(const Dictionary &answer) {
    agentId = Data::Get<std::string>(answer, "a");
    storeVersion = Data::Get<std::string>(answer, "v");
    pingPeriod = Data::Opt<int32_t>(answer, "p", 0);
    confirmationDelay = Data::Opt<int32_t>(answer, "c", DEFAULT_CONFIRMATION_DELAY);
    storePersisted = Data::Clone(Data::Get<Dictionary>(answer, "d"));
    // The values get a copy of their own: if they shared data with storePersisted, a change would
    // alter both and the delta would miss it.
    InitStore(Data::Clone(storePersisted));
}

OptionalText RemoteStore::MapKey(std::string_view key, bool writeAccess) {
    if (key.find('.') == key.npos)
        return std::string(key);
    const Dictionary stored = DictionaryAt(Values(), "k"), keyMap = stored ? stored : Dictionary();
    if (const OptionalText known = Lenient<std::string>(keyMap, key); known || !writeAccess)
        return known;

    // Four hex digits allow 65536 short keys, so two names can collide. That throws before
    // anything is stored, since both names would otherwise share one value. The map is itself a
    // value under "k", so it reaches the backend with the rest.
    const std::string shortKey = Kelvane::CommonSdk::StringUtils::MD5(key).substr(0, 4);
    for (const auto &[other, taken] : keyMap) {
        if (taken == Value(shortKey))
            throw APIError("Duplicate first  4 hex digits for String '{0}'", key);
    }
    keyMap.Set(key, shortKey);
    Values().Set("k", keyMap);
    return shortKey;
}

void RemoteStore::ScheduleFlush(int32_t delay) {
    // A change during a flush isn't in the state already taken, so it is remembered for OnAnswer.
    // A change while the timer runs needs nothing more, and doesn't prolong the delay.
    isChangedMeanwhile = bool(storeForFlush);
    if (currentFlush.IsPending() || storeForFlush || !Initialized())
        return;
    confirmation.Cancel();
    currentFlush.Start(delay, Delegate(this, &RemoteStore::Flush));
}

void RemoteStore::Flush() {
    const Dictionary current = Data::Clone(Values());
    const List delta = Data::GetDelta(storePersisted, current);
    if (delta.IsEmpty())
        return;
    storeForFlush = current;
    Send(delta);
}

void RemoteStore::Send(const Value &data) {
    ping.Cancel();
    confirmation.Cancel();
    const Dictionary params{{"a", agentId}, {"k", remoteKey}, {"v", storeVersion}};
    // A plain confirmation passes null and has no "d", while a ping passes an empty list.
    if (!data.IsNull())
        params.Set("d", data);
    // Version and state are captured as they are now, so that OnAnswer can recognise an outdated
    // answer.
    const auto onAnswer = [this, version = storeVersion, sentState = storeForFlush](const Dictionary &envelope) {
        OnAnswer(envelope, version, sentState);
    };
    conn.Post("rsc", params, {this, onAnswer});
}

void RemoteStore::OnAnswer(const Dictionary &envelope, const std::string &version, const Dictionary &sentState) {
    // This answer belongs to an earlier request; the current flush waits for its own.
    if (sentState != storeForFlush || version != storeVersion)
        return;
    // This frees the way for another flush even after an error. In that case storePersisted is
    // unchanged, so the next delta still has the same changes.
    storeForFlush = nullptr;
    if (!Lenient<bool>(envelope, "success").value_or(false))
        return logger.Debug("Error trying to persist all data, sending data again.");

    const Dictionary answer = DictionaryAt(envelope, "params");
    const OptionalText newVersion = Lenient<std::string>(answer, "v");
    if (!newVersion) {
        currentFlush.Cancel();
        // Without a version in the answer, the full values are sent with the confirmation. Holding
        // them here blocks other flushes until then, and they already include every change so far.
        storeForFlush = Data::Clone(Values());
        isChangedMeanwhile = false;
        return ScheduleConfirmation();
    }
    if (sentState)
        Confirm(sentState, ValueAt(answer, "d"));
    // If the version goes from "5" to "6", a confirmation with "6" follows; if the answer to that
    // is "6" again, only a ping is due, and none with a period of 0.
    if (std::exchange(storeVersion, *newVersion) != *newVersion)
        ScheduleConfirmation();
    else if (pingPeriod >= 1)
        ping.Start(pingPeriod, {this, [this] { Send(List()); }});
    if (isChangedMeanwhile)
        ScheduleFlush(DEFAULT_FLUSH_DELAY);
}

void RemoteStore::Confirm(const Dictionary &sentState, const Value &changes) {
    storePersisted = sentState;
    if (!changes.IsList())
        return;
    // The backend's changes go into both dictionaries, or the next delta would try to undo them.
    // Values() is changed in place, which keeps local changes made since the request.
    storePersisted = Data::ApplyDelta(sentState, Data::Clone(changes.AsList()));
    Data::ApplyDeltaInPlace(Values(), changes.AsList());
}

// Schedules a request that confirms the backend's answer. It also has all values if the backend has asked for them.
void RemoteStore::ScheduleConfirmation() {
    confirmation.Start(confirmationDelay, {this, [this] { Send(storeForFlush); }});
}

void RemoteStore::Describe(TypeDescription<RemoteStore> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &, connection::Connection &,
                     debug::Debug *>();
}
DESCRIBED_TYPE(RemoteStore, "gs.store.RemoteStore")

}
