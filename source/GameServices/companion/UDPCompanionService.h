#pragma once

#include "GameServices/companion/BroadcastReceiver.h"
#include "GameServices/companion/Companion.h"
#include "GameServices/companion/SocketDataReader.h"
#include "GameServices/di/Service.h"

namespace gs::backend {
class Backend;
}
namespace gs::configuration {
class Configuration;
}
namespace gs::environment {
class Environment;
}
namespace gs::metrics {
class MetricsService;
}
namespace gs::system {
class SystemServices;
}

namespace gs::companion {

class CompanionDisplay;

// Answers a companion's commands. The companion finds this client by broadcast, and names an address to which the
// client connects. Anybody in the network can do that, so this service runs only if a developer lists it in the
// client's descriptor. A timer polls the sockets, so no thread is needed.
class UDPCompanionService : public di::Service, public CompanionService, public di::PriorityService {
public:
    UDPCompanionService(const environment::Environment &env, system::SystemServices &sys,
                        configuration::Configuration &config, metrics::MetricsService &metrics,
                        CompanionTimeoutService &timeoutService, backend::Backend &backend,
                        CompanionMessagesNotifier &messagesNotifier);
    static void Describe(TypeDescription<UDPCompanionService> type);
    void OnConstructed() override;

private:
    void OnDispose() override;
    void Poll();

    void OnBroadcastReceive(const CompanionArgs &args);
    void ConnectToServer(const std::string &ip, uint16_t port);
    void StopClient();
    void OnSocketClose();

    void OnSocketDataComplete();
    void ProcessData(const Dictionary &command);
    void Send(const Dictionary &message);
    void SendOn();

    const log::DefaultLogger logger = LoggerFactory::GetLogger<UDPCompanionService>();
    system::SystemServices &sys;
    configuration::Configuration &config;
    metrics::MetricsService &metrics;
    CompanionTimeoutService &timeoutService;
    CompanionMessagesNotifier &messagesNotifier;
    BroadcastReceiver broadcastReceiver;
    SocketDataReader reader;
    std::optional<Socket> client;
    // The bytes that the connection has not taken yet.
    Bytes unsent;
    Ref<CompanionDisplay> companionDisplay;
};

}
