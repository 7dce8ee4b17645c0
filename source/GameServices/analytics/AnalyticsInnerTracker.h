#pragma once

#include "Foundation/Value.h"

namespace gs::analytics {

class ICRMv2AnalyticsInnerTracker;
class ICRMv3AnalyticsInnerTracker;

// How the client's own services report to analytics.
class AnalyticsInnerTracker {
public:
    virtual ~AnalyticsInnerTracker() = default;

    virtual void TrackConfigFingerprint(const std::string &fingerprint) = 0;
    // Reports which variant the player has in each test: {"test": "variant"}. The custom data is sent along, and may be
    // null.
    virtual void TrackABTestGroup(const Dictionary &experimentTreatments, const Dictionary &customData = nullptr) = 0;

    // The trackers for older and for newer campaigns.
    virtual ICRMv2AnalyticsInnerTracker &CRMv2() = 0;
    virtual ICRMv3AnalyticsInnerTracker &CRMv3() = 0;
};

}
