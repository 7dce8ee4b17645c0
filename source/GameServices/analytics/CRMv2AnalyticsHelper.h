#pragma once

#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/system/SystemServices.h"

namespace gs::analytics {

// Puts together what analytics hear of an older campaign.
class CRMv2AnalyticsHelper {
public:
    CRMv2AnalyticsHelper(AnalyticsInnerTracker &innerTracker, system::SystemServices &sys)
        : innerTracker(innerTracker), sys(sys) {}

    // The type is one of CRMv2Event; others send nothing. The promotion and the click's values may be none.
    void TrackEvent(std::string_view type, const std::string &trigger, const std::string &eventId, const Dictionary &ev,
                    const Dictionary &clickAnalytics);
    // Of the service's answer.
    void TrackABTest(const Dictionary &data);

    // Goes along with every event. None until the game sets it.
    Dictionary BaseAppAnalyticsData = nullptr;

private:
    AnalyticsInnerTracker &innerTracker;
    system::SystemServices &sys;
};

}
