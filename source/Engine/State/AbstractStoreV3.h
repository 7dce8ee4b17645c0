#pragma once

#include "GameServices/debug/Debug.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/store/Store.h"

namespace Norvex {

// Checks at the start whether the stored data still belongs to this installation and its backend, and deletes it if
// not.
class AbstractStoreV3 : public gs::store::Store, public gs::di::Service {
public:
    using Logger = gs::log::Logger;

    bool Initialized() const override { return isInitialized; }

protected:
    // The debug flags may be null.
    AbstractStoreV3(const gs::environment::Environment &env, gs::debug::Debug *debug, const Logger &logger)
        : env(env), debug(debug), logger(logger) {}

    // Must be called by the subclass's constructor, as soon as values can be read and stored.
    void InitStore();

    const gs::environment::Environment &env;

private:
    // Checks whether a developer has asked for a reset, which then happens at the next start.
    void CheckDebugFlags();
    // Stores the address of the backend. Returns whether it was another one before.
    bool UpdateIdentifiers();
    // Whether both addresses belong to the same backend: they have the same host, or it has moved between the domains
    // that the startup information names under "storeDomains" as "former" and "current". Staging and production are
    // never the same.
    bool IsValidUrlMigration(std::string_view oldUrl, std::string_view newUrl) const;

    gs::debug::Debug *const debug;
    const Logger &logger;
    bool isInitialized = false;
};

}
