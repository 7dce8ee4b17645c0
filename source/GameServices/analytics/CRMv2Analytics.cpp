/*
 * Turns the steps of a CRMv2 promotion into analytics events. The helper merges the custom data
 * and picks the tracker method for the type; the tracker then puts everything into one flat
 * dictionary and passes it to TrackEvent, where a full queue may be flushed.
 */
#include "Foundation/Lenient.h"
#include "GameServices/analytics/CRMv2AnalyticsHelper.h"
#include "GameServices/analytics/CRMv2AnalyticsInnerTracker.h"
#include "GameServices/analytics/Overlay.h"
#include "GameServices/data/Data.h"
#include "GameServices/system/DeviceInfo.h"

namespace gs::analytics {

using data::Data;

void LegacyCRMv2AnalyticsInnerTracker::PerformTracking(std::string_view type, const std::string &campaignId,
                                                       const std::string &promoType, const std::string &triggerType,
                                                       const std::string &ostrel, const Dictionary &customData) {
    const Dictionary values{
        {"campaign_id", campaignId}, {"promo_type", promoType}, {"trigger_type", triggerType}, {"ostrel", ostrel}};
    Overlay(values, customData);
    analytics.TrackEvent(type, values, true);
}

void CRMv2AnalyticsHelper::TrackEvent(std::string_view type, const std::string &trigger, const std::string &eventId,
                                      const Dictionary &ev, const Dictionary &clickAnalytics) {
    // A promotion without a type is still reported, with "undefined" in its place.
    const auto promoType = Data::Opt<std::string>(ev, "type", "undefined");
    const std::string ostrel = sys.DeviceInfo().Ostrel().value_or("");
    const Dictionary customData;
    // Later parts win: if the base data has "screen" as "a" and the click data has it as "b", "b"
    // is sent. Merging into a new dictionary leaves BaseAppAnalyticsData as it was.
    for (const Dictionary &part : {BaseAppAnalyticsData, DictionaryAt(ev, "analytics"), clickAnalytics})
        Overlay(customData, part);

    ICRMv2AnalyticsInnerTracker &tracker = innerTracker.CRMv2();
    if (type == CRMv2Event::PROMO_SEEN)
        tracker.TrackCRMPromoSeenEvent(eventId, promoType, trigger, ostrel, customData);
    else if (type == CRMv2Event::PROMO_CLICKED)
        tracker.TrackCRMPromoClickedEvent(eventId, promoType, trigger, ostrel, customData);
    else if (type == CRMv2Event::PROMO_COMPLETED)
        tracker.TrackCRMPromoCompletedEvent(eventId, promoType, trigger, ostrel, customData);
}

void CRMv2AnalyticsHelper::TrackABTest(const Dictionary &data) {
    const List events = Data::Opt<List>(data, "analyticsEvents", nullptr);
    if (!events)
        return;
    for (const Value &event : events) {
        const auto assignment = Data::Get<Dictionary>(event, "data");
        const Dictionary treatment;
        // A group_id "g1" with the test_id "B" gives {"g1": "B"}. Each assignment is reported by
        // itself, so two with the same group_id don't replace each other.
        treatment.Set(Data::Get<std::string>(assignment, "group_id"), Data::Get<Value>(assignment, "test_id"));
        innerTracker.TrackABTestGroup(treatment);
    }
}

}
