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
    // Which variant the player has in each test: {"test": "variant"}. The custom data, which may be none, goes along.
    virtual void TrackABTestGroup(const Dictionary &experimentTreatments, const Dictionary &customData = nullptr) = 0;

    // For the older and the newer kind of campaigns.
    virtual ICRMv2AnalyticsInnerTracker &CRMv2() = 0;
    virtual ICRMv3AnalyticsInnerTracker &CRMv3() = 0;
};

}
