#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::analytics {
class Analytics;
}

namespace Kelvane::AttributionConsentSdk {

// Whether the player lets the app track him.
enum class TrackingStatus : int32_t { Unsupported = -1, NotDetermined, Restricted, Denied, Authorized };

class IAppleAdNetworkAnalytics {
public:
    virtual ~IAppleAdNetworkAnalytics() = default;
    virtual void RegisterAttribution() = 0;
    virtual void UpdateConversionScore(int32_t conversionScore, std::string_view conversionScoreReason) = 0;
    virtual void ShowConsentDialog(TrackingStatus status, std::string_view idfa) = 0;
};

class QuorvantAppleAdNetworkAnalytics final : public IAppleAdNetworkAnalytics {
public:
    // `tracker` is called for each report, and returns null while there is no game-services client.
    explicit QuorvantAppleAdNetworkAnalytics(Delegate<gs::analytics::Analytics *()> tracker)
        : tracker(std::move(tracker)) {}

    void RegisterAttribution() override;
    void UpdateConversionScore(int32_t conversionScore, std::string_view conversionScoreReason) override;
    void ShowConsentDialog(TrackingStatus status, std::string_view idfa) override;

private:
    void Track(std::string_view event, const Dictionary &values) const;

    const Delegate<gs::analytics::Analytics *()> tracker;
};

// Writes the reports to the log only.
class NullAppleAdNetworkAnalytics final : public IAppleAdNetworkAnalytics {
public:
    void RegisterAttribution() override;
    void UpdateConversionScore(int32_t conversionScore, std::string_view conversionScoreReason) override;
    void ShowConsentDialog(TrackingStatus status, std::string_view idfa) override;
};

}
