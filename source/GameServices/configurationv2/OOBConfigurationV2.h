#pragma once

#include "GameServices/configurationv2/AbstractConfigurationV2.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/oob/OOBManager.h"

namespace gs::configurationv2 {

// A configuration whose token and whitelist arrive with the answers to other requests. Later requests tell the server
// which token and whitelist are in use.
class OOBConfigurationV2 : public AbstractConfigurationV2, public oob::OOBSource {
public:
    static constexpr std::string_view OOB_KEY = "c2";

    OOBConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                       environment::Environment &env, persist::DeviceOnlyPersistence &persistence, oob::OOBManager &oob,
                       net::Network &network, connection::Connection &conn)
        : AbstractConfigurationV2(sys, fs, cache, env, persistence, network), oob(oob), conn(conn) {}
    void OnConstructed() override;

    void Poll(PollCallback callback, int32_t timeout = -1) override;
    Value OobBuildRequest() override;
    void OobProcessResponse(const Value &data) override;
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<OOBConfigurationV2> type);

private:
    // Decides what the next request tells the server. Stored as a number, so the order mustn't change.
    enum OobState : int32_t { OOB_IDLE, OOB_BUSY, OOB_ACK, OOB_BOOTSTRAP };

    void SetIdle() override;
    void SetBusy() override;
    void SetAck() override;
    void BeginAnew() override;
    void OnPollAnswer(const Dictionary &envelope, const PollCallback &callback, int32_t timeout);

    oob::OOBManager &oob;
    connection::Connection &conn;
    OobState oobState = OOB_IDLE;
};

}
