/*
 * Describes how CRMv3 campaigns report to analytics: one event for the check of a trigger, then
 * one for the start and one for the end of an action. All three carry the trigger's id and the
 * UUID of the check, by which the events of one check can be told from those of another. The
 * implementation gives them the same base values and hands them to Analytics.
 */
#pragma once

#include "GameServices/analytics/Analytics.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipAction.h"

namespace gs::analytics {

// Sent as the event's id, by which DefaultAnalytics also looks up a sampling ratio. With different
// ratios, a completed action may arrive without its start.
struct CRMv3Event {
    static constexpr std::string_view TRIGGER_CHECK = "CRM_TRIGGER_CHECK";
    static constexpr std::string_view ACTION_START = "CRM_ACTION_START";
    static constexpr std::string_view ACTION_COMPLETE = "CRM_ACTION_COMPLETE";
};

// Tells analytics the result of checking a trigger, and how each action went.
class ICRMv3AnalyticsInnerTracker {
public:
    virtual ~ICRMv3AnalyticsInnerTracker() = default;

    // Takes the ids of the actions together, so one check makes one event however many actions it
    // names.
    virtual void TrackCRMTriggerCheck(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                      const std::vector<std::string> &actionIds, const Dictionary &dataJson) = 0;
    virtual void TrackCRMActionStart(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                     const std::string &actionId, crm::v3::actions::ActionType actionType,
                                     const Dictionary &dataJson) = 0;
    // Times are milliseconds since 1970; 0 for an action that never started.
    virtual void TrackCRMActionComplete(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                        const std::string &actionId, crm::v3::actions::ActionType actionType,
                                        int64_t actionStartTs, crm::v3::actions::CompleteState state,
                                        const std::vector<crm::v3::UserInteraction> &interactions,
                                        const Dictionary &dataJson) = 0;
};

// Keeps no record of checks or actions, so it doesn't notice a completion without a start; the
// caller has to pass matching ids.
class LegacyCRMv3AnalyticsInnerTracker final : public ICRMv3AnalyticsInnerTracker {
public:
    explicit LegacyCRMv3AnalyticsInnerTracker(Analytics &analytics) : analytics(analytics) {}

    void TrackCRMTriggerCheck(const std::string &triggerId, const Uuid &triggerCheckUUID,
                              const std::vector<std::string> &actionIds, const Dictionary &dataJson) override;
    void TrackCRMActionStart(const std::string &triggerId, const Uuid &triggerCheckUUID, const std::string &actionId,
                             crm::v3::actions::ActionType actionType, const Dictionary &dataJson) override;
    void TrackCRMActionComplete(const std::string &triggerId, const Uuid &triggerCheckUUID, const std::string &actionId,
                                crm::v3::actions::ActionType actionType, int64_t actionStartTs,
                                crm::v3::actions::CompleteState state,
                                const std::vector<crm::v3::UserInteraction> &interactions,
                                const Dictionary &dataJson) override;

private:
    // Returns the values that every event carries.
    static Dictionary GenerateBaseTrackingData(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                               const Dictionary &dataJson);
    // Writes the base values into `values`, so this must be a dictionary made for the one event.
    void Track(std::string_view event, const Dictionary &values, const Dictionary &baseValues);

    // Not owned, so it has to outlive the tracker.
    Analytics &analytics;
};

}
