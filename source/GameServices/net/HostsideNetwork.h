#pragma once

#include "GameServices/net/AbstractNetwork.h"

namespace gs::net {

class HostsideNetworkComponent;

// Sends requests through the engine layer without holding up a frame. To Load(), an answer with an error status is a
// Success, too.
class HostsideNetwork : public AbstractNetwork {
public:
    HostsideNetwork(system::SystemServices &system, const environment::Environment &env,
                    connection::checker::ConnectionChecker &connectionChecker);
    ~HostsideNetwork() override { Dispose(); }
    static void Describe(TypeDescription<HostsideNetwork> type);

    void Cancel(uint32_t requestId) override;
    using AbstractNetwork::Post;
    // If the data is empty, sends a GET request instead.
    void Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData, float timeout,
              NetworkCallback callback, const Dictionary &headers = nullptr) override;

private:
    // Aborts all requests.
    void OnDispose() override;
    void Send(const NetworkRequest &request) override;
    void Send(const SimpleCall &call) override;

    // Created when it is first needed, and again after it has been destroyed.
    HostsideNetworkComponent &Component();
    static std::shared_ptr<Hostside::WebRequest> CreateRequest(const NetworkRequest &request);
    NetworkResponse CreateNetworkResponse(NetworkResult result, const Hostside::WebRequest &request, uint32_t id) const;
    static void ProcessResult(const SimpleCall &call, NetworkResult result);

    Ref<HostsideNetworkComponent> component;
};

}
