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

// Brings the player's state in step before the client comes up, which it therefore does only with a backend. It waits
// for no dependency.
class MobileBootstrap final : public AbstractBootstrap {
public:
    explicit MobileBootstrap(connection::Connection &conn) : conn(conn) {}
    static void Describe(TypeDescription<MobileBootstrap> type);

    // With another state manager than the device's it fails, and is an APIError too.
    void Start(di::Injector &injector) override;

private:
    // Finds the entry of an older client, whose state only the backend has, and puts a mark in its place.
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
