/*
 * Keeps track of whether the server can be reached, and tells the rest of the game. Probe starts
 * each HEAD request as a routine, for the constructor, for Ping and for the repeating timer. The
 * results, like the reports of the game-services client, end in SetConnected, which stores the
 * state and sends the event.
 */
#include "Engine/Services/Connection/ConnectionMonitor.h"

#include "CommonSdk/Platform/NetworkState.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Foundation/Uri.h"
#include "GameServices/Client.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/util/PlatformUtils.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/WebRequest.h"

namespace Norvex {

// Calls back with an empty error if the address has answered. If the answer comes after the timeout, as on a slow
// connection, calls answeredLate, too.
static Routine CheckConnection(std::string address, Delegate<void(const std::string &error)> callback,
                               Action answeredLate) {
    // A server on this machine needs no network.
    if (!Uri(address).IsLoopback() && !Kelvane::CommonSdk::NetworkState::IsReachable()) {
        callback(std::string(ConnectionMonitor::DEFAULT_ERROR));
        co_return;
    }
    WebRequest request("HEAD", address);
    request.Send();
    // Adds up fixed steps instead of the real time, so that one long frame doesn't cause a timeout.
    float spent = 0;
    for (; !request.IsOver() && spent <= ConnectionMonitor::TIME_OUT; spent += FrameTime::FixedDelta())
        co_await NextFrame();
    if (request.IsOver()) {
        callback(request.Error());
        co_return;
    }
    // Reports the timeout but keeps the request, since a late success can still correct the state.
    // A late failure would change nothing and is ignored.
    callback(std::string(ConnectionMonitor::TIMEOUT_ERROR));
    // The count goes on from the first loop, so this limit covers the whole wait and not just the
    // part after the timeout.
    for (; !request.IsOver() && spent <= LongestAnswer.TotalSeconds(); spent += FrameTime::FixedDelta())
        co_await NextFrame();
    if (request.IsOver() && request.Error().empty())
        answeredLate();
}

ConnectionMonitor::ConnectionMonitor(const Config &config) : config(config) {
    Services::Client()->OnConnectionStatusChange.Add(
        {this, [this](const auto &status) { SetConnected(status.ConnectionAvailable); }});
    Services::Event()->AddEventHandler<ApplicationPauseEvent>(this, &ConnectionMonitor::OnPause);
    Probe();
    if (config.secondsBeforeRetry >= MINIMUM_RETRY_DELAY)
        ScheduleProbe();
}

// Off mobile platforms this is true whatever the tests say, and so is the value that Ping's
// callbacks get. ConnectionChanged still carries the raw result.
bool ConnectionMonitor::Connected() const { return connected || !gs::util::PlatformUtils::IsMobile(); }

void ConnectionMonitor::OnPause(const ApplicationPauseEvent &event) {
    if (!event.paused)
        Ping();
}

void ConnectionMonitor::Ping(StatusCallback statusCallback) {
    // Even an empty callback is added, because the length of the list marks a running test: the
    // first call makes it 1 and starts the request, a second makes it 2 and only waits.
    statusCallbacks.push_back(std::move(statusCallback));
    if (statusCallbacks.size() > 1)
        return;
    Probe([this] {
        // The list is emptied before the callbacks run, so a callback that calls Ping again starts
        // a new test and doesn't change the list being walked.
        for (const StatusCallback &callback : std::exchange(statusCallbacks, {}))
            callback(Connected());
    });
}

void ConnectionMonitor::ScheduleProbe() {
    // The next delay begins only after the result is in. With 30 seconds and an answer after 2,
    // the scheduled tests start about 32 seconds apart.
    Services::Async()->AfterDelay(config.secondsBeforeRetry, {this, [this] { Probe([this] { ScheduleProbe(); }); }});
}

void ConnectionMonitor::Probe(const Action &afterwards) {
    const auto onResult = [this, afterwards](const std::string &error) {
        if (!error.empty())
            Services::GetLogger<ConnectionMonitor>().Info("Connection check error. errorMsg: {0} ", error);
        // The state must be set before afterwards runs, because Ping's callbacks read it through
        // Connected().
        SetConnected(error.empty());
        afterwards();
    };
    const std::string address = ServerRoot::Fill(config.testUrl) + ToText(Uuid::Random());
    // A late answer only sets the state. The afterwards step has already run with the timeout, and
    // running it again would start a second chain of scheduled tests.
    Services::Async()->StartRoutine(CheckConnection(address, {this, onResult}, {this, [this] { SetConnected(true); }}));
}

void ConnectionMonitor::SetConnected(bool isConnected) {
    ConnectionChanged event;
    // The member is set before the event goes out, so that handlers that ask Connected() don't get
    // the old state.
    event.connected = connected = isConnected;
    Services::Event()->Dispatch(event);
}

void ConnectionMonitor::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::testUrl, &Config::secondsBeforeRetry>();
}

void ConnectionMonitor::Describe(TypeDescription<ConnectionMonitor> type) {
    type.Interface<IConnectionService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(ConnectionMonitor, "Norvex.ConnectionMonitor")

void ConnectionMonitorInstaller::SetConfigurationObject() {
    *Services().GetServiceConfigurationObject<IConnectionService, ConnectionMonitor::Config>() = config;
}

void ConnectionMonitorInstaller::Describe(TypeDescription<ConnectionMonitorInstaller> type) {
    type.Base<AbstractServiceInstaller<IConnectionService, ConnectionMonitor>>()
        .Fields<&ConnectionMonitorInstaller::config>();
}
DESCRIBED_TYPE(ConnectionMonitorInstaller, "Norvex.ConnectionMonitorInstaller")

}
