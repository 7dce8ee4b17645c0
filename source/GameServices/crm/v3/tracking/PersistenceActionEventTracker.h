#pragma once

#include "GameServices/crm/v3/CustomerRelationshipSession.h"
#include "GameServices/crm/v3/tracking/TrackingEvent.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/Timer.h"
#include "GameServices/util/ExponentialBackOff.h"

namespace gs::analytics {
class AnalyticsInnerTracker;
}

namespace gs::crm::v3 {
class CustomerRelationshipManagerV3;
}

namespace gs::crm::v3::tracking {

// Stores the reports, and sends them one after the other, each until the service has accepted it. If an attempt fails,
// the handlers of all stored reports are told of a failure at once. So are those of reports that are added before the
// next attempt.
class PersistenceActionEventTracker final : public ActionEventTracker, public persist::Persistable, public Target {
public:
    static constexpr int32_t DEFAULT_MAX_SIZE = 50;
    // In milliseconds.
    static constexpr int32_t TIMEOUT = 10000;
    // The milliseconds before a new report is sent, so that the action's gifts are saved first. Otherwise the service
    // could count gifts as received that the player has lost.
    static constexpr int32_t SAVING_TIME = 100;
    static constexpr std::string_view START_EVENT = "start";
    static constexpr std::string_view COMPLETE_EVENT = "complete";
    static constexpr std::string_view KEY_BUNDLE_ID = "assetBundleId";
    static constexpr std::string_view KEY_FINGERPRINT = "fingerprint";

    PersistenceActionEventTracker(const environment::Environment &env, system::SystemServices &sys, net::Network &net,
                                  persist::Persistence &persistence,
                                  CustomerRelationshipManagerV3 &customerRelationshipManager,
                                  analytics::AnalyticsInnerTracker &analyticsInnerTracker, std::string trackingUrl,
                                  const RequestHeaders &requestHeaders);
    ~PersistenceActionEventTracker() override { EndLife(); }

    void SetTrackingUrl(const std::string &newUrl) override { trackingUrl = newUrl; }
    void TrackStartEvent(const std::string &eventId, const Dictionary &trackingData,
                         TrackingEventHandler onResolved) override {
        AddEventToQueue(START_EVENT, eventId, trackingData, std::move(onResolved));
    }
    void TrackCompleteEvent(const std::string &eventId, const Dictionary &trackingData,
                            TrackingEventHandler onResolved) override {
        AddEventToQueue(COMPLETE_EVENT, eventId, trackingData, std::move(onResolved));
    }
    std::set<std::string> UnreportedCompletions() const override;

    static void Describe(TypeDescription<PersistenceActionEventTracker> type);

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

private:
    using Event = std::shared_ptr<TrackingEvent>;

    void AddEventToQueue(std::string_view eventType, const std::string &eventId, const Dictionary &trackingData,
                         TrackingEventHandler onResolved);
    void PerformTracking();
    void InternalPerformTracking();
    void OnTracked(const Event &event, bool succeeded, const Value &body);
    void OnAccepted(const Event &event, const Value &body);
    void SaveQueue();

    system::SystemServices &sys;
    util::ExponentialBackOff backOff;
    net::Network &network;
    CustomerRelationshipManagerV3 &customerRelationshipManager;
    analytics::AnalyticsInnerTracker &analyticsInnerTracker;
    std::string trackingUrl;
    const size_t maxSize;
    const RequestHeaders requestHeaders;
    system::Timer retry;
    // Whether a report is being sent, or waits for its next attempt.
    bool trackingInProgress = false;
    // The oldest first.
    std::vector<Event> trackingEventQueue;
    std::shared_ptr<persist::PersistenceHandle> handle;
};

}
