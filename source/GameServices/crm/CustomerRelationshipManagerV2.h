#pragma once

#include "GameServices/analytics/CRMv2AnalyticsHelper.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"

#include <deque>

namespace gs::analytics {
class Analytics;
}
namespace gs::backend {
class Backend;
}
namespace gs::cache {
class CacheManager;
}
namespace gs::configurationv2 {
class ConfigurationV2;
}
namespace gs::dlc {
class DLC;
}
namespace gs::popup {
class PopupFactory;
}
namespace gs::state {
class StateManager;
}
namespace gs::util {
class GSSceneObjectFactory;
}

namespace gs::crm {

// The manager of the older campaigns. It fetches all campaigns in advance, and decides by itself at each trigger what
// to show. "user" tells what the player has seen and completed:
//
//     {"triggers": {"map_entry": {"type": "seq", "events": ["spring", "summer"]}},
//      "events": {"spring": {"type": "deep_link", "endTime": 1767225600000, "limits": {"total": 3}, "popup": {...}}},
//      "user": {"total": {"spring": 1}, "cooldowns": {}, "completes": {}}}
//
// The service stores "user" permanently, this manager only in memory. EventSelection.cpp lists the conditions that an
// event can have.
class CustomerRelationshipManagerV2 final : public di::Service,
                                            public CustomerRelationshipManager,
                                            public di::Lifecycle,
                                            public di::PriorityService {
public:
    static constexpr std::string_view VERSION = "2";
    static constexpr std::string_view BASE_URL = "{server}";

    CustomerRelationshipManagerV2(environment::Environment &env, system::SystemServices &sys, backend::Backend &backend,
                                  net::Network &network, state::StateManager &stateManager,
                                  analytics::Analytics &analytics, cache::CacheManager &cacheManager,
                                  util::GSSceneObjectFactory &sceneObjectFactory, dlc::DLC &dlc,
                                  configurationv2::ConfigurationV2 &configuration,
                                  analytics::AnalyticsInnerTracker &analyticsInnerTracker);
    void OnConstructed() override;
    void OnStartup() override;

    std::shared_ptr<CustomerRelationshipEvent> checkForEvent(const std::string &trigger) override;
    // Like checkForEvent, but without counting the trigger.
    bool isEventAvailable(const std::string &trigger) override;
    std::vector<std::string> GetAvailableTriggers() override;

    void SetUserId(const std::string &) override {}
    // The next three functions belong to the newer campaigns, and throw an error here.
    const PendingPurchaseMap &PendingPurchases() const override;
    void CheckForActions(const std::string &triggerId,
                         Delegate<void(const v3::actions::CustomerRelationshipActions &)> onSuccess,
                         Delegate<void(const APIError &)> onFailure) override;
    bool IsInitialized() const override;

    // Called by a CustomerRelationshipEvent that the player has seen or completed. The actionIds may be null.
    void markSeen(const std::string &trigger, const std::string &eventId, const Dictionary &analytics);
    void markComplete(const std::string &trigger, const std::string &eventId, const Dictionary &analytics,
                      const Value &actionIds);
    analytics::CRMv2AnalyticsHelper &AnalyticsHelper() { return *analyticsHelper; }
    void SetAnalyticsHelper(std::unique_ptr<analytics::CRMv2AnalyticsHelper> value) {
        analyticsHelper = std::move(value);
    }

    static void Describe(TypeDescription<CustomerRelationshipManagerV2> type);

private:
    using Event = std::shared_ptr<CustomerRelationshipEvent>;

    // --- The campaign service ---

    void init();
    void getInfo(bool forced, const std::string &extraUrlParams = {});
    void OnInfo(int64_t calledAt, const net::NetworkResponse &response);
    void parseResponse(const Value &answer);
    // Keeps the larger value of each counter. Counters that can't be compared are removed.
    template <typename T>
    void mergeAndTakeMax(const Dictionary &local, const Dictionary &received);
    void getFiles();
    void fireAndForget(std::string_view path, const Dictionary &body);

    void OnForeground() { getInfo(false); }
    void FetchAnew();
    void OnDeeplink(const std::string &link);

    // --- Choosing an event at a trigger: EventSelection.cpp ---

    Event innerCheckForEvent(const std::string &trigger, bool validation);
    Event SelectAtRandom(const std::string &trigger, const List &candidates);
    Event SelectInTurn(const std::string &trigger, const List &candidates);
    Event SelectAll(const std::string &trigger, const List &candidates);
    Event buildDefaultCustomerRelationshipEvent(const std::string &trigger, const std::string &eventId);
    // Whether the event is valid and its pictures are loaded. Removes a malformed event from `events`.
    bool IsCandidate(const std::string &eventId, const std::string &trigger);
    bool isEventValid(const std::string &eventId, const std::string &trigger);
    bool IsWithinLimits(const std::string &eventId, const std::string &trigger, const Dictionary &event) const;
    bool HoldsClientLimitations(const Dictionary &event) const;
    bool HoldsLinkedTrigger(const Dictionary &event);
    // Returns a copy of the event, ready to be shown at the trigger.
    Dictionary prepareEvent(const std::string &eventId, const std::string &trigger);
    std::string FillLink(std::string link, const Dictionary &event, const std::string &eventId,
                         const std::string &trigger) const;
    void Drop(const std::string &eventId);

    environment::Environment &env;
    system::SystemServices &sys;
    backend::Backend &backend;
    net::Network &network;
    state::StateManager &stateManager;
    analytics::Analytics &analytics;
    cache::CacheManager &cacheManager;
    util::GSSceneObjectFactory &sceneObjectFactory;
    dlc::DLC &dlc;
    configurationv2::ConfigurationV2 &configuration;
    std::unique_ptr<analytics::CRMv2AnalyticsHelper> analyticsHelper;
    Ref<popup::PopupFactory> popupFactory;
    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.crm.CustomerRelationshipManagerV2");

    Dictionary config;
    std::string baseUrl;
    std::string analyticsCd;
    // Both are times of sending, in milliseconds since 1970: of the last request, and of the last request that
    // succeeded.
    int64_t lastFetchCall = 0;
    int64_t lastFetchComplete = 0;
    bool foregroundSet = false;

    // The service's answer: the events by their ids, and the triggers by their names. The conditions of events can read
    // the counters below.
    Dictionary events;
    Dictionary triggers;
    const Dictionary userTotal, userCooldowns, userCompletes;
    const Dictionary userSession, userTriggers, triggerCounts;
    const List userCompletedActions;
    // The triggers that are being checked. There may be several, as one trigger can depend on another.
    std::vector<std::string> triggersInCheck;
};

}
