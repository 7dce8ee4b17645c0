#pragma once

#include "GameServices/analytics/AnalyticsServerUrl.h"
#include "GameServices/analytics/PlatformHelper.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/NetworkResponse.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/Timer.h"

#include <deque>

namespace gs::configuration {
class Configuration;
}
namespace gs::configurationv2 {
class ConfigurationV2;
}
namespace gs::connection::checker {
class ConnectionChecker;
}

namespace gs::analytics {

// Posts events to the collector in batches, with a record of each session. Waiting events and undelivered requests are
// stored. The requests are sent again with the next one, or when the connection is back.
//
// The settings stand under "_gs.analytics" in the live configuration:
//
//     {"batchSize": 5, "maxOfflineRequests": 60, "sessionTimeOut": 60, "sampling": {"ROUND_START": 0.25},
//      "trackAB": true, "trackABV2": true, "ignoreConnectivityStatus": false, "compressRequests": false,
//      "useVantrelCollector": false, "endpoint": "https://collector.example/events/"}
//
// "sampling" sets the share of an event's occurrences that is sent, from 0 to 1. Each one left out is logged as an
// error.
class DefaultAnalytics final : public di::Service, public Analytics, public persist::Persistable, public di::Lifecycle {
public:
    static constexpr std::string_view ANLTCS_LIB_VERSION = "2.9.3";
    static constexpr std::string_view STATE = "state";
    static constexpr std::string_view STATE_PENDING = "pending";
    static constexpr std::string_view STATE_ERROR = "withError";
    static constexpr std::string_view KeyEventId = "eventId";
    static constexpr std::string_view KeyEventData = "eventData";
    static constexpr std::string_view CONFIG_FINGERPRINT_KEY = "configFingerprint";
    static constexpr int32_t DefaultMaxEvents = 5;
    static constexpr int32_t DefaultMaxOfflineRequests = 60;
    static constexpr int32_t DefaultSessionTimeOut = 60;
    // The default address, on the game's own servers. "{server}" is filled in when a request is sent.
    static constexpr std::string_view DefaultServer = "{server}/quorvant_tracking/";

    DefaultAnalytics(const environment::Environment &env, system::SystemServices &system, net::Network &network,
                     persist::Persistence &persistence, state::StateManager &stateManager,
                     const services::ClientInformation &info, configuration::Configuration &configuration,
                     configurationv2::ConfigurationV2 &configurationV2,
                     connection::checker::ConnectionChecker &connectionChecker);
    static void Describe(TypeDescription<DefaultAnalytics> type);
    void OnConstructed() override;
    void OnStartup() override { StartSession(); }

    // TrackEvent and TrackMTX drop what comes before the first session. The values may be null; the time, the app's
    // version and the global parameters are added to them. A missing id, such as a default string_view, is logged as an
    // error.
    void TrackEvent(std::string_view id, const Dictionary &values, bool checkFlush) override;
    void TrackMTX(const MTXTrackingData &trackingData, Callback callback) override;
    void Flush() override;
    // Adds the numbers under keysToAccumulate to a queued event that has the same id and the same values under
    // keysToValidate. If there is none, tracks a new event.
    void TrackCumulativeEvent(std::string_view id, const Dictionary &values,
                              const std::vector<std::string> &keysToValidate,
                              const std::vector<std::string> &keysToAccumulate);

    void PushGlobalParameter(std::string_view key, const Value &value) override { globalParameters.Set(key, value); }
    void PushGlobalParameter(const Dictionary &parameters) override;
    void EmptyGlobalParameters() override { globalParameters.Clear(); }
    // Changing the returned dictionary changes the global parameters, too.
    const Dictionary &GetGlobalParameters() const { return globalParameters; }

    void NotifyAdStarted() override { adPlayingBeforeBackground = true; }
    void NotifyAdCompleted() override { adPlayingBeforeBackground = false; }
    void OnForeground();
    void OnBackground();

    static std::string_view getVersion() { return ANLTCS_LIB_VERSION; }

    uint32_t PersistableVersion() const override { return 0; }
    bool IsSound(const Dictionary &data) const override;
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

private:
    // --- The configuration ---

    void ReadConfiguration();
    void OnConfigurationV2Changed();
    // Empty if there is no fingerprint, or the backend has not sent it yet.
    std::string ConfigFingerprint() const;
    void TrackConfigFingerprint();
    void trackABGroups(const std::vector<std::string> &labels);

    // --- Sessions ---

    // Whole seconds since 1970.
    double TimeStamp() const;
    std::string TimeStampText() const;
    std::string NameOfNextSession();
    void StartSession();
    void EndSession();
    Dictionary SessionAttributes() const;
    Dictionary UserData() const;

    // --- Events ---

    bool CanTrack(std::string_view id) const;
    bool IsSampled(std::string_view id) const;
    void TrackPurchaseEvent(const Dictionary &values);
    Dictionary FindQueued(std::string_view id, const Dictionary &values, const std::vector<std::string> &keys) const;
    void Accumulate(const Dictionary &target, const Dictionary &values, const std::vector<std::string> &keys) const;
    void CheckFlush();
    void InnerTrackEvent();

    // --- Requests ---

    std::string QueueAddress() const;
    Dictionary CollectorHeader() const;
    bool CanSend() const { return ignoreConnectivityStatus || connectionAvailable; }
    void SendTrack(const std::string &url, const Dictionary &body);
    void SendNext();
    void SendAllNow();
    void SendToServer(uint32_t id, const std::string &url, const Dictionary &query, const Dictionary &body);
    void OnReceiveNetworkCallback(const net::NetworkResponse &response, uint32_t id);
    void CheckPendings();
    void ResendSome();
    void Resend(const std::string &key, const Dictionary &request);
    void ConnectionStatusChanged(bool isAvailable);
    void Save();

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.analytics.DefaultAnalytics");

    int32_t maxEvents = DefaultMaxEvents;
    int32_t maxOfflineRequests = DefaultMaxOfflineRequests;
    // The requests that have not arrived, by their ids: {"12": {"url": "...", "postParams": {...}, "getParams": {...},
    // "state": "pending"}}.
    Dictionary serverCallData;
    // {"eventId": "ROUND_END", "eventData": {...}}, oldest first.
    List eventsTracked;

    std::string appId;
    std::string appVersion;
    // The name of the current session, made from the time at which it started. Missing before the first session.
    OptionalText startSessionDate;
    // The name of the newest session, as a number. It is stored, so that the next run begins with another name.
    int64_t lastSession = 0;
    int32_t eventCount = 0;
    uint32_t serverCallsCounter = 1;
    // A new request that waits to be sent. Only one is sent in each frame, as serialising it takes a while.
    struct Leaving {
        uint32_t id;
        std::string url;
        Dictionary query;
        Dictionary body;
    };
    std::deque<Leaving> leaving;
    // The stored requests that go out again in the next frames.
    std::deque<std::string> resending;

    const environment::Environment &env;
    system::SystemServices &system;
    net::Network &network;
    persist::Persistence &persistence;
    std::shared_ptr<persist::PersistenceHandle> handle;
    state::StateManager &stateManager;
    const services::ClientInformation &info;
    configuration::Configuration &configuration;
    configurationv2::ConfigurationV2 &configurationV2;
    connection::checker::ConnectionChecker &connectionChecker;
    system::Timer nextLeaving;
    system::Timer nextResending;
    std::unique_ptr<PlatformHelper> platformHelper;

    static constexpr int32_t timeOut = 10000;
    // Both times are in seconds.
    double sessionTimeOut = DefaultSessionTimeOut;
    double onBackgroundTime = -1;
    bool adPlayingBeforeBackground = false;
    bool isInBackground = false;

    Dictionary sampling;
    std::string bundleId;
    bool trackAB = true;
    bool trackABV2 = true;
    std::string ostrel;

    bool connectionAvailable = false;
    bool ignoreConnectivityStatus = false;
    bool compressRequests = false;
    bool useVantrelCollector = false;
    std::optional<AnalyticsServerUrl> serverUrl;
    Dictionary globalParameters;
};

}
