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
// backend. Derived classes say where the dictionary lives.
class AbstractStore : public di::Service, public gs::store::Store {
public:
    static constexpr std::string_view RESET_SENTRY = "__resetSentry";
    static constexpr std::string_view IDENTIFIERS = "__identifiers";
    // Paths in the descriptor, and a fact of the device. The values belong to whoever had them first.
    static constexpr std::array<std::string_view, 1> WATCHED_IDENTIFIERS{"http.url"};
    static constexpr std::array<std::string_view, 1> WATCHED_IDENTIFIERS_SIMULATOR{"deviceIdentifier"};

    bool Initialized() const override { return bool(store); }
    bool HasValue(std::string_view name) override;
    // A value that is no dictionary is a CastError.
    Value GetValue(std::string_view name) override;
    // Neither calls its callback.
    void SetValue(std::string_view name, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view name, const Callback &callback = {}) override;
    void Commit() override {}
    void Clear() override;

    system::SystemServices &Sys() const { return sys; }
    const OptionalText &StoreId() const { return storeId; }
    // None until it is initialised.
    const Dictionary &Values() const { return store; }

    Event OnStorageFailure{*this};
    Event OnStorageDeactivated{*this};
    Event OnStorageReactivated{*this};

protected:
    // There may be no debug flags.
    AbstractStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug);

    // Once, as soon as the dictionary is there.
    void InitStore(const Dictionary &dictionary);
    // The key in the dictionary; none where there is none and none is to be made.
    virtual OptionalText MapKey(std::string_view key, bool writeAccess) { return std::string(key); }
    // After every change; without a name when all is gone.
    virtual void DidUpdateStore(const OptionalText &name) {}
    // Only to those who have subscribed by now.
    static void Announce(Event &event);

    const log::DefaultLogger logger;
    const environment::Environment &env;

private:
    // A developer may ask for a reset, which then happens at the next start at the latest.
    void CheckDebugFlags();
    // Notes whose data this is. Whether it was another's before.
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
