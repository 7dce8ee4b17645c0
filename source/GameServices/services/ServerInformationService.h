#pragma once

#include "GameServices/oob/OOBManager.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/services/ServerInformation.h"

namespace gs::services {

// Stores what the backend has said about this client, such as its cohort. Only a subclass asks the backend for it.
class LocalServerInformationService : public di::Service, public ServerInformation, public persist::Persistable {
public:
    explicit LocalServerInformationService(persist::Persistence &persistence) : persistence(persistence) {}
    static void Describe(TypeDescription<LocalServerInformationService> type);
    void OnConstructed() override { handle = persistence.Register(*this); }

    Dictionary Cohort() const override;
    Dictionary GetMap() const override;
    // Sets a value in place of the backend's.
    void SetIdentifier(std::string_view name, const Value &value);

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &stored) override;
    Dictionary Persist(const std::string &) override { return {{"d", description}}; }

protected:
    std::shared_ptr<persist::PersistenceHandle> handle;
    // May be null.
    Dictionary description;

private:
    persist::Persistence &persistence;
};

// Asks the backend at each start what it knows of this client, under the out-of-band key "i". Later requests name the
// version received last, and the backend sends its data again if they have changed.
class ServerInformationService : public LocalServerInformationService, public oob::OOBSource {
public:
    ServerInformationService(oob::OOBManager &oob, persist::Persistence &persistence)
        : LocalServerInformationService(persistence), oob(oob) {}
    static void Describe(TypeDescription<ServerInformationService> type);
    void OnConstructed() override;

    Value OobBuildRequest() override;
    void OobProcessResponse(const Value &payload) override;

    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &stored) override;
    Dictionary Persist(const std::string &) override { return {{"d", description}, {"a", ackVersion}, {"v", version}}; }

private:
    oob::OOBManager &oob;
    int32_t ackVersion = -1;
    int32_t version = 0;
    // True until the backend has sent its information about this client in this run.
    bool bootstrap = true;
};

class NullServerInformationService : public ServerInformation {
public:
    static void Describe(TypeDescription<NullServerInformationService> type);

    Dictionary Cohort() const override { return {}; }
    Dictionary GetMap() const override { return {}; }
};

}
