#pragma once

namespace gs::analytics {

// How the client's own services report to analytics.
class AnalyticsInnerTracker {
public:
    virtual ~AnalyticsInnerTracker() = default;
};

}
