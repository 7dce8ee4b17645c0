#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"

#include <set>

namespace Hostside {
class WebRequest;
}
namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::net {

// Holds requests back until the network is known to be reachable, and leaves the sending to the derived class. A
// "file://" address is read from the DownloadFolder.
class AbstractNetwork : public di::Service, public Network {
public:
    // Starts the first probe of the connection.
    void OnConstructed() override;

    void Load(NetworkRequest request) override;
    // Cancels the request if it hasn't been sent yet. Derived classes may cancel sent ones, too.
    void Cancel(uint32_t requestId) override { awaitingProbe.erase(requestId); }
    void Get(std::string_view id, std::string_view url, const Dictionary &query, float timeout,
             NetworkCallback callback, bool ignoreConnectivity = false) override;
    // If the data is null, logs an error and never calls the callback.
    void Post(std::string_view id, std::string_view url, const Dictionary &query, const Dictionary &postData,
              float timeout, NetworkCallback callback) override;
    void Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData, float timeout,
              NetworkCallback callback, const Dictionary &headers = nullptr) override;

protected:
    // A call of Get or Post.
    struct SimpleCall {
        std::string id;
        std::shared_ptr<Hostside::WebRequest> request;
        float timeout;
        NetworkCallback callback;
    };

    AbstractNetwork(system::SystemServices &system, const environment::Environment &env,
                    connection::checker::ConnectionChecker &connectionChecker, const Type &ownClass);

    virtual void Send(const NetworkRequest &request) = 0;
    virtual void Send(const SimpleCall &call) = 0;

    // Copies status, headers and body into the response. Headers that a JSON body has under "_h" replace the real ones.
    void TakeAnswer(NetworkResponse &response, const Hostside::WebRequest &request) const;

    system::SystemServices &system;
    const environment::Environment &env;
    const log::DefaultLogger logger;

private:
    // Answers a request for a "file://" URL, which needs no connection.
    void ReadDownloadedFile(const NetworkRequest &request);

    bool IsAlwaysConnected() const;
    // Calls `proceed` at once if the network is known to be reachable, otherwise after a probe.
    void CheckConnectivity(bool ignoreConnectivity, const Delegate<void(bool isConnected)> &proceed);
    void SendWhenConnected(SimpleCall call, bool ignoreConnectivity);
    Dictionary EchoedHeaders(const NetworkResponse &response) const;

    connection::checker::ConnectionChecker &connectionChecker;
    std::multiset<uint32_t> awaitingProbe;
};

}
