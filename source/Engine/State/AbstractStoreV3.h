#pragma once

#include "GameServices/debug/Debug.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/store/Store.h"

namespace Norvex {

// Decides at the start whether what is stored still belongs to this installation and its backend, and forgets it if
// not.
class AbstractStoreV3 : public gs::store::Store, public gs::di::Service {
public:
    using Logger = gs::log::Logger;

    bool Initialized() const override { return isInitialized; }

protected:
    // There may be no debug flags.
    AbstractStoreV3(const gs::environment::Environment &env, gs::debug::Debug *debug, const Logger &logger)
        : env(env), debug(debug), logger(logger) {}

    // For the constructor of the derived class, as soon as values can be read and stored.
    void InitStore();

    const gs::environment::Environment &env;

private:
    // A developer may ask for a reset, which then happens at the next start at the latest.
    void CheckDebugFlags();
    // Notes the backend's address. Whether it was another one before.
    bool UpdateIdentifiers();
    // A backend may move between the two domains that the startup information names under "storeDomains" as "former"
    // and "current", but never between staging and production.
    bool IsValidUrlMigration(std::string_view oldUrl, std::string_view newUrl) const;

    gs::debug::Debug *const debug;
    const Logger &logger;
    bool isInitialized = false;
};

}
