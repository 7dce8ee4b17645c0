#pragma once

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Launch/AssetInstaller.h"

#include <vector>

namespace Norvex {

struct ApplicationPauseEvent;

// Detects the connection by its own requests, at the start and whenever the app comes back, and by what the client of
// the game services reports. Times are in seconds.
class ConnectionMonitor final : public IConnectionService, public Target {
public:
    struct Config {
        // The address that tests the connection. A random text is added, so that no cache answers.
        std::string testUrl{TEST_URL};
        // The interval at which the connection is tested again. No such tests if it is below MINIMUM_RETRY_DELAY.
        float secondsBeforeRetry = 0;
        static void Describe(TypeDescription<Config> type);
    };

    static constexpr float MINIMUM_RETRY_DELAY = 1;
    static constexpr float TIME_OUT = 5;
    static constexpr std::string_view TEST_URL = "{server}/crossdomain.xml?c=";
    static constexpr std::string_view DEFAULT_ERROR = "NetworkReachability.NotReachable";
    static constexpr std::string_view TIMEOUT_ERROR = "NetworkReachability.Timeout";

    explicit ConnectionMonitor(const Config &config);
    static void Describe(TypeDescription<ConnectionMonitor> type);

    bool Connected() const override;
    void Ping(StatusCallback statusCallback = {}) override;

private:
    void OnPause(const ApplicationPauseEvent &event);
    void Probe(const Action &afterwards = {});
    void ScheduleProbe();
    void SetConnected(bool isConnected);

    const Config config;
    bool connected = true;
    // The callbacks that wait for the test that Ping has started.
    std::vector<StatusCallback> statusCallbacks;
};

class ConnectionMonitorInstaller final : public AbstractServiceInstaller<IConnectionService, ConnectionMonitor> {
public:
    static void Describe(TypeDescription<ConnectionMonitorInstaller> type);

private:
    void SetConfigurationObject() override;

    ConnectionMonitor::Config config;
};

}
