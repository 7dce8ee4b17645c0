#pragma once

#include "GameServices/configurationv2/AbstractConfigurationV2.h"
#include "GameServices/services/ServerInformation.h"

namespace gs::configurationv2 {

// At each poll, asks the token service for the current token and whitelist: see AbstractConfigurationV2. The request
// describes the client and the configuration that it has.
class PollingConfigurationV2 : public AbstractConfigurationV2 {
public:
    PollingConfigurationV2(system::SystemServices &sys, file::FileSystem &fs, ConfigCache &cache,
                           environment::Environment &env, persist::DeviceOnlyPersistence &persistence,
                           net::Network &network, services::ClientInformation &clientInfo,
                           services::ServerInformation &serverInfo)
        : AbstractConfigurationV2(sys, fs, cache, env, persistence, network), clientInfo(clientInfo),
          serverInfo(serverInfo) {}
    void OnConstructed() override;

    void Poll(PollCallback callback, int32_t timeout = -1) override;
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<PollingConfigurationV2> type);

protected:
    std::string serverURL;

private:
    void OnConfigurationChange() override;
    void NotifyUpdate(const ConfigResult &result, const PollCallback &callback) override;
    void BeginAnew() override;
    void OnInformationChange(const services::InformationChangedArgs &);
    Dictionary PollBody() const;
    void OnPollResponse(const net::NetworkResponse &response, const PollCallback &callback);
    void RedeemAnswer(const Dictionary &body, const PollCallback &callback);

    services::ClientInformation &clientInfo;
    services::ServerInformation &serverInfo;
    OptionalText startupServerURL;
    // Fingerprints of everything that the server has published: as of the last completed poll, and of the current one.
    int64_t cachedPushFP = 0;
    int64_t newPushFP = 0;
    // Whether the client's or the server's information has changed since the last completed poll.
    bool changed = false;
};

}
