#pragma once

#include "Foundation/Time.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"

namespace gs::environment {
class Environment;
}
namespace gs::security {
class Authentication;
}
namespace gs::system {
class SystemServices;
}

namespace gs::backend {

// Posts each request as JSON to "<url><game id>/<name>". The URL and the game id are under "http" in
// Environment::StartupInfo. At first, requests carry the credentials. Once one has succeeded, they carry only the
// client id that the backend has given, until a 403 refuses it.
class HttpBackend : public di::Service, public Backend, public persist::Persistable {
public:
    HttpBackend(const environment::Environment &env, system::SystemServices &sys, net::Network &network,
                persist::Persistence &persistence, security::Authentication &authentication);
    static void Describe(TypeDescription<HttpBackend> type);
    void OnConstructed() override;

    OptionalText ClientId() const override { return clientId; }
    // OnClientIdChange is raised in the next frame.
    void SetClientId(const OptionalText &id);

    // Always true, as each request opens its own connection.
    bool IsConnected() const override { return true; }
    void Connect(Action success, Foundation::Delegate<void(const std::string &)> error) override;
    void SendRequest(const connection::Request &request) override;
    void CancelRequest(uint32_t requestId) override { network.Cancel(requestId); }

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &) override { return {{"c", ToValue(clientId)}}; }

private:
    void CompleteConfig(const Dictionary &startupInfo);
    // A response after `latest` is late: its server time is too old to be used.
    void OnCompleted(const connection::Request &request, const net::NetworkResponse &response, TimeSpan latest);
    Dictionary TransportFailure(const net::NetworkResponse &response) const;
    Dictionary ServerFailure(const net::NetworkResponse &response) const;
    Dictionary AnswerIn(const net::NetworkResponse &response) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger<HttpBackend>();
    system::SystemServices &sys;
    net::Network &network;
    persist::Persistence &persistence;
    security::Authentication &authentication;
    std::shared_ptr<persist::PersistenceHandle> handle;
    Dictionary config;
    // The headers that identify the client until `authenticated` is true. They are built at the start, so the client id
    // in them is that of the previous run.
    const Dictionary authHeaders;
    std::shared_ptr<Hostside::CookieJar> httpStateContainer;
    OptionalText clientId;
    bool authenticated = false;
};

// Never connects, so requests wait in the queue for good.
class NullBackend : public Backend {
public:
    static void Describe(TypeDescription<NullBackend> type);

    OptionalText ClientId() const override { return {}; }
    bool IsConnected() const override { return false; }
    void Connect(Action, Foundation::Delegate<void(const std::string &)>) override {}
    void SendRequest(const connection::Request &) override {}
    void CancelRequest(uint32_t) override {}
};

}
