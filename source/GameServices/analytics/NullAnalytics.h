/*
 * Stands in for Analytics where nothing is to be tracked: each method has an empty body, so calls
 * keep no state and need no order.
 */
#pragma once

#include "Foundation/Types.h"
#include "GameServices/analytics/Analytics.h"

namespace gs::analytics {

// Ignores all events.
class NullAnalytics final : public Analytics {
public:
    static void Describe(TypeDescription<NullAnalytics> type);

    void TrackEvent(std::string_view, const Dictionary &, bool) override {}
    // The callback is dropped without being called, so no caller may wait for it.
    void TrackMTX(const MTXTrackingData &, Callback) override {}
    void TrackMTX(std::string_view, const Dictionary &, Callback) {}
    void Flush() override {}
    void PushGlobalParameter(std::string_view, const Value &) override {}
    void PushGlobalParameter(const Dictionary &) override {}
    void EmptyGlobalParameters() override {}
    void NotifyAdStarted() override {}
    void NotifyAdCompleted() override {}
    // Not an override, so it can't be called through an Analytics reference.
    void SetConfigFingerprint(std::string_view) {}
};

}
