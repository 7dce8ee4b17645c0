#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/bootstrap/AbstractBootstrap.h"
#include "GameServices/persist/Persistence.h"

namespace gs::connection {
class Connection;
}
namespace gs::state {
class DeviceStateManager;
}

namespace gs::bootstrap {

// Synchronises the player's state before the client is ready, so the client starts only with a backend. Doesn't start
// any BootstrapDependency.
class MobileBootstrap final : public AbstractBootstrap {
public:
    explicit MobileBootstrap(connection::Connection &conn) : conn(conn) {}
    static void Describe(TypeDescription<MobileBootstrap> type);

    // Begins to synchronise the state. If the state manager isn't a DeviceStateManager, reports a failed start and
    // throws an APIError.
    void Start(di::Injector &injector) override;

private:
    // Finds out whether an older client has left its entry on this device: the player's state must then come from the
    // backend. Saving marks the entry, so that this happens only once.
    class LegacyPersistenceRecovery final : public persist::Persistable {
    public:
        uint32_t PersistableVersion() const override { return 1; }
        void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) override;
        Dictionary Persist(const std::string &) override { return {{"validated", true}}; }

        bool RequireMigration = false;
        OptionalText socialId;
    };

    void PostUpdate();
    void PostLegacyRequest();
    void OnAnswer(const Dictionary &envelope);
    void ProcessResponse(const Dictionary &sm);

    connection::Connection &conn;
    state::DeviceStateManager *dsm = nullptr;
    LegacyPersistenceRecovery legacyPersistenceRecovery;
};

}
