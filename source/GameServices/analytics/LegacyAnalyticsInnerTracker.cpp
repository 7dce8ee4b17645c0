/*
 * Turns config fingerprints and A/B test groups into events on the Analytics object it is given,
 * and hands out two CRM trackers built on that same object. Events are not held here: each goes
 * straight to TrackEvent with checkFlush set.
 */
#include "Foundation/Describe.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/analytics/CRMv2AnalyticsInnerTracker.h"
#include "GameServices/analytics/CRMv3AnalyticsInnerTracker.h"
#include "GameServices/analytics/Overlay.h"

namespace gs::analytics {

struct AnalyticsEvent {
    static constexpr std::string_view ABTEST_GROUP = "ABTEST_GROUP";
    static constexpr std::string_view CRM_CONFIG_FINGERPRINT = "CRM_CONFIG_FINGERPRINT";
};

class LegacyAnalyticsInnerTracker final : public AnalyticsInnerTracker {
public:
    // Keeps a reference, so analytics must outlive this tracker.
    explicit LegacyAnalyticsInnerTracker(Analytics &analytics)
        : analytics(analytics), crmv2(analytics), crmv3(analytics) {}

    void TrackConfigFingerprint(const std::string &fingerprint) override {
        analytics.TrackEvent(AnalyticsEvent::CRM_CONFIG_FINGERPRINT, {{"configFingerprint", fingerprint}}, true);
    }
    // Tracks one event per entry, so {"A": "x", "B": "y"} gives two. A null customData adds
    // nothing; a "group_id" or "test_id" in it replaces the entry's own.
    void TrackABTestGroup(const Dictionary &experimentTreatments, const Dictionary &customData) override {
        for (const auto &[group, test] : experimentTreatments) {
            // Overlay writes into this dictionary although it is const, so each event needs its
            // own.
            const Dictionary values{{"group_id", group}, {"test_id", test}};
            Overlay(values, customData);
            analytics.TrackEvent(AnalyticsEvent::ABTEST_GROUP, values, true);
        }
    }
    ICRMv2AnalyticsInnerTracker &CRMv2() override { return crmv2; }
    ICRMv3AnalyticsInnerTracker &CRMv3() override { return crmv3; }

    static void Describe(TypeDescription<LegacyAnalyticsInnerTracker> type) { type.Constructor<Analytics &>(); }

private:
    Analytics &analytics;
    LegacyCRMv2AnalyticsInnerTracker crmv2;
    LegacyCRMv3AnalyticsInnerTracker crmv3;
};
DESCRIBED_TYPE(LegacyAnalyticsInnerTracker, "gs.analytics.LegacyAnalyticsInnerTracker")

}
