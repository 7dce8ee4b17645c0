#pragma once

#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/system/SystemServices.h"

namespace gs::analytics {

// Sends the analytics events about the campaigns of CustomerRelationshipManagerV2.
class CRMv2AnalyticsHelper {
public:
    CRMv2AnalyticsHelper(AnalyticsInnerTracker &innerTracker, system::SystemServices &sys)
        : innerTracker(innerTracker), sys(sys) {}

    // The type is one of CRMv2Event; other types send nothing. The promotion `ev` and `clickAnalytics` may be null.
    void TrackEvent(std::string_view type, const std::string &trigger, const std::string &eventId, const Dictionary &ev,
                    const Dictionary &clickAnalytics);
    // Reports the test groups in the campaign service's answer.
    void TrackABTest(const Dictionary &data);

    // Sent with every event. Null until the game sets it.
    Dictionary BaseAppAnalyticsData = nullptr;

private:
    AnalyticsInnerTracker &innerTracker;
    system::SystemServices &sys;
};

}
