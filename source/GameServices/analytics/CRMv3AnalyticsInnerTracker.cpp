/*
 * Builds the CRMv3 events from typed arguments. Each public method makes a dictionary of the
 * event's own fields, GenerateBaseTrackingData makes the common ones, and Track joins the two and
 * passes them to analytics. Enums are sent by name, and lists are turned into a List of values
 * first.
 */
#include "GameServices/analytics/CRMv3AnalyticsInnerTracker.h"

#include "Foundation/Describe.h"
#include "GameServices/analytics/Overlay.h"

namespace gs::analytics {

using crm::v3::actions::ActionType;
using crm::v3::actions::CompleteState;

// The custom data stays nested under "customData", unlike in the CRMv2 events, so its keys can't
// replace a field such as "triggerId".
Dictionary LegacyCRMv3AnalyticsInnerTracker::GenerateBaseTrackingData(const std::string &triggerId,
                                                                      const Uuid &triggerCheckUUID,
                                                                      const Dictionary &dataJson) {
    return {{"triggerId", triggerId}, {"triggerCheckUUID", ToText(triggerCheckUUID)}, {"customData", dataJson}};
}

void LegacyCRMv3AnalyticsInnerTracker::Track(std::string_view event, const Dictionary &values,
                                             const Dictionary &baseValues) {
    // Common values win over an event's own under the same key. The events below use no such key,
    // and a new field should keep clear of these three names.
    Overlay(values, baseValues);
    analytics.TrackEvent(event, values, true);
}

void LegacyCRMv3AnalyticsInnerTracker::TrackCRMTriggerCheck(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                                            const std::vector<std::string> &actionIds,
                                                            const Dictionary &dataJson) {
    // A check that led to no action is still reported, with an empty list.
    const List ids;
    for (const std::string &id : actionIds)
        ids.Add(id);
    Track(CRMv3Event::TRIGGER_CHECK, {{"actionIds", ids}},
          GenerateBaseTrackingData(triggerId, triggerCheckUUID, dataJson));
}

void LegacyCRMv3AnalyticsInnerTracker::TrackCRMActionStart(const std::string &triggerId, const Uuid &triggerCheckUUID,
                                                           const std::string &actionId, ActionType actionType,
                                                           const Dictionary &dataJson) {
    Track(CRMv3Event::ACTION_START, {{"actionId", actionId}, {"actionType", NameOf(actionType)}},
          GenerateBaseTrackingData(triggerId, triggerCheckUUID, dataJson));
}

void LegacyCRMv3AnalyticsInnerTracker::TrackCRMActionComplete(const std::string &triggerId,
                                                              const Uuid &triggerCheckUUID, const std::string &actionId,
                                                              ActionType actionType, int64_t actionStartTs,
                                                              CompleteState state,
                                                              const std::vector<crm::v3::UserInteraction> &interactions,
                                                              const Dictionary &dataJson) {
    // Keeps the order of the interactions. Without interactions the event carries an empty list,
    // not null.
    const List done;
    for (const crm::v3::UserInteraction &interaction : interactions)
        done.Add(interaction.ToObj());
    // The start time is passed on as it is, so an action that never started is sent with an
    // actionStartEpochMs of 0.
    Track(CRMv3Event::ACTION_COMPLETE,
          {{"actionId", actionId},
           {"actionStartEpochMs", actionStartTs},
           {"state", NameOf(state)},
           {"userInteractions", done},
           {"actionType", NameOf(actionType)}},
          GenerateBaseTrackingData(triggerId, triggerCheckUUID, dataJson));
}

}
