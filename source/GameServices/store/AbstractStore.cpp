/*
 * Keeps named values in one dictionary, with virtual methods through which a derived class can map
 * keys and hear of changes. InitStore must come first, since the dictionary is null until then. It
 * looks for a reason to start afresh (a changed identifier, a startup property or a mark left by a
 * debug flag) and clears the values if it finds one, before it announces that the store is ready.
 * The mark and the identifiers are themselves values in the store.
 */
#include "GameServices/store/AbstractStore.h"

#include "Foundation/Lenient.h"
#include "Foundation/Uri.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"

namespace gs::store {

using data::Data;

AbstractStore::AbstractStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug)
    : logger(LoggerFactory::GetLogger("gs.store.AbstractStore")), env(env), sys(sys), debug(debug),
      storeId(Lenient<std::string>(env.StartupInfo(), "identifier")) {}

bool AbstractStore::HasValue(std::string_view name) {
    const OptionalText key = MapKey(name, false);
    return key && store.Has(*key);
}

Value AbstractStore::GetValue(std::string_view name) {
    // HasValue runs first because an override may load the value into the dictionary, as FileStore
    // does; only then can the lookup find it.
    return HasValue(name) ? Value(store[*MapKey(name, false)].AsDictionary()) : Value();
}

void AbstractStore::SetValue(std::string_view name, Value value, const Callback &) {
    store.Set(*MapKey(name, true), std::move(value));
    DidUpdateStore(std::string(name));
}

void AbstractStore::DelValue(std::string_view name, const Callback &) {
    if (const OptionalText key = MapKey(name, false))
        store.Remove(*key);
    DidUpdateStore(std::string(name));
}

void AbstractStore::Clear() {
    store = Dictionary();
    DidUpdateStore(std::nullopt);
}

void AbstractStore::Announce(Event &event) {
    Raise(event);
    End(event);
}

void AbstractStore::InitStore(const Dictionary &dictionary) {
    if (store)
        throw APIError("Can't initStore() twice");
    store = dictionary;
    // A flag set before the start must become a mark before HasValue looks for it below, so the
    // flags are checked once directly and then on each change.
    if (debug) {
        CheckDebugFlags();
        debug->OnChange.Add(Delegate(this, &AbstractStore::CheckDebugFlags));
    }
    const bool isAsked = Data::Opt<bool>(env.StartupInfo(), "reset", false);
    const bool hasSentry = HasValue(RESET_SENTRY);
    // UpdateIdentifiers stands first, so short-circuiting cannot skip it. Clear drops the mark and
    // the identifiers too, so the second call records the identifiers anew; with no old ones to
    // compare, it asks for no further reset.
    if (UpdateIdentifiers() || isAsked || hasSentry) {
        const std::string_view reason = isAsked     ? "reset property"
                                        : hasSentry ? "NVM_RESET flag"
                                                    : "identifier mismatch";
        logger.Warn("Resetting store! (Reason: {0})", reason);
        Clear();
        UpdateIdentifiers();
    }
    Announce(OnStorageInitialized);
}

void AbstractStore::CheckDebugFlags() {
    if (debug->GetDebug(debug::DebugFlags::NVM_RESET) != Value(true))
        return;
    // The mark is an ordinary value, so it outlasts this run where the derived class saves its
    // values.
    SetValue(RESET_SENTRY, true);
    debug->SetDebug(debug::DebugFlags::NVM_RESET, nullptr);
}

bool AbstractStore::UpdateIdentifiers() {
    const Dictionary &descriptor = env.StartupInfo();
    const bool isSimulator = Data::Opt<bool>(descriptor, "isSimulator", false);
    const Dictionary stored = HasValue(IDENTIFIERS) ? DictionaryAt(store, IDENTIFIERS) : nullptr;
    const Dictionary record = stored ? stored : Dictionary();
    bool isChanged = false, mustReset = false;

    const auto watch = [&](std::string_view id, const OptionalText &now, bool isUrl) {
        const OptionalText old = TryConvert<OptionalText>(Data::Opt<Value>(record, id, nullptr)).value_or(std::nullopt);
        if (old == now)
            return;
        Data::Set(record, id, ToValue(now));
        isChanged = true;
        // An identifier without an old value is only recorded. One that changed or vanished asks
        // for a reset, unless it is a URL whose move is allowed.
        if (!old || (isUrl && IsValidUrlMigration(*old, now)))
            return;
        logger.Error("reset store by identifier change. id:{0} ({1} != {2}). isSimulator: {3}", id, old, now,
                     isSimulator);
        mustReset = true;
    };
    for (const std::string_view id : WATCHED_IDENTIFIERS)
        watch(id, Data::Opt<OptionalText>(descriptor, id, std::nullopt), true);
    if (isSimulator) {
        for (const std::string_view id : WATCHED_IDENTIFIERS_SIMULATOR)
            watch(id, sys.DeviceInfo().DeviceIdentifier(), false);
    }

    if (isChanged)
        SetValue(IDENTIFIERS, record);
    return mustReset;
}

bool AbstractStore::IsValidUrlMigration(const std::string &oldUrl, const OptionalText &newUrl) const {
    if (!newUrl)
        return false;
    const std::string oldHost(Uri(oldUrl).Host()), newHost(Uri(*newUrl).Host());
    const auto has = [](std::string_view host, std::string_view part) {
        // An empty part would be found in every host, so it counts as absent; without both domains
        // in the descriptor, no move between hosts is allowed.
        return !part.empty() && host.find(part) != host.npos;
    };
    if (oldHost == newHost)
        return true;
    // With former "alpha" and current "beta", a move from "game.alpha" to "game.beta" or back
    // passes, while one to "staging.beta" fails here.
    if (has(oldHost, "staging") != has(newHost, "staging"))
        return false;
    const auto former = Data::Opt<std::string>(env.StartupInfo(), "storeDomains.former", "");
    const auto current = Data::Opt<std::string>(env.StartupInfo(), "storeDomains.current", "");
    return (has(oldHost, former) && has(newHost, current)) || (has(oldHost, current) && has(newHost, former));
}

}
