#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/store/Store.h"

namespace gs::debug {
class Debug;
}
namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::store {

// Holds the values in one dictionary, and decides at the start whether they still belong to this installation and its
// backend. Derived classes decide where the dictionary is stored.
class AbstractStore : public di::Service, public gs::store::Store {
public:
    static constexpr std::string_view RESET_SENTRY = "__resetSentry";
    static constexpr std::string_view IDENTIFIERS = "__identifiers";
    // What identifies the values' owner: paths in the startup descriptor, and on simulators also the device's
    // identifier. If one changes, the store is reset.
    static constexpr std::array<std::string_view, 1> WATCHED_IDENTIFIERS{"http.url"};
    static constexpr std::array<std::string_view, 1> WATCHED_IDENTIFIERS_SIMULATOR{"deviceIdentifier"};

    bool Initialized() const override { return bool(store); }
    bool HasValue(std::string_view name) override;
    // Only for values that are dictionaries: any other throws a CastError.
    Value GetValue(std::string_view name) override;
    // Both SetValue and DelValue ignore the callback here.
    void SetValue(std::string_view name, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view name, const Callback &callback = {}) override;
    void Commit() override {}
    void Clear() override;

    system::SystemServices &Sys() const { return sys; }
    const OptionalText &StoreId() const { return storeId; }
    // Null until the store is initialised.
    const Dictionary &Values() const { return store; }

    Event OnStorageFailure{*this};
    Event OnStorageDeactivated{*this};
    Event OnStorageReactivated{*this};

protected:
    // `debug` may be null.
    AbstractStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug);

    // Must be called once, as soon as the dictionary is there.
    void InitStore(const Dictionary &dictionary);
    // Returns the key that the dictionary uses for the given one; derived classes may shorten keys. If there is none
    // yet, makes one with writeAccess, and returns nullopt without it.
    virtual OptionalText MapKey(std::string_view key, bool writeAccess) { return std::string(key); }
    // Called after every change. The name is missing if all values are gone.
    virtual void DidUpdateStore(const OptionalText &name) {}
    // Calls the handlers that the event has now. Raise would also call each one that is added later.
    static void Announce(Event &event);

    const log::DefaultLogger logger;
    const environment::Environment &env;

private:
    // If a developer has set the flag NVM_RESET, marks the store. InitStore, which runs at each start, resets a marked
    // store.
    void CheckDebugFlags();
    // Stores the backend's address, and on a simulator the device's identifier. Returns whether the store must be reset
    // because one of them has changed.
    bool UpdateIdentifiers();
    // A backend may move between the two domains that the descriptor names under "storeDomains" as "former" and
    // "current", but never between staging and production.
    bool IsValidUrlMigration(const std::string &oldUrl, const OptionalText &newUrl) const;

    system::SystemServices &sys;
    debug::Debug *const debug;
    const OptionalText storeId;
    Dictionary store = nullptr;
};

}
