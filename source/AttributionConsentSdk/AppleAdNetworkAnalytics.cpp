/*
 * Reports ad attribution, conversion scores and the answer to the tracking dialog, either as
 * analytics events or, in the Null class, only as lines in the log. The methods of the first class
 * just build the values, and Track sends them.
 */
#include "AttributionConsentSdk/AppleAdNetworkAnalytics.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Describe.h"
#include "GameServices/analytics/Analytics.h"

namespace Kelvane::AttributionConsentSdk {

void QuorvantAppleAdNetworkAnalytics::RegisterAttribution() {
    // Shares its event name with UpdateConversionScore; "calledMethod" tells them apart.
    Track("AppleSkAdNetworkEvent", {{"calledMethod", "registerAppForAdNetworkAttribution"}});
}

void QuorvantAppleAdNetworkAnalytics::UpdateConversionScore(int32_t conversionScore,
                                                            std::string_view conversionScoreReason) {
    Track("AppleSkAdNetworkEvent", {{"calledMethod", "updateConversionScore"},
                                    {"conversionScoreUpdateValue", conversionScore},
                                    {"conversionScoreUpdateReason", conversionScoreReason}});
}

void QuorvantAppleAdNetworkAnalytics::ShowConsentDialog(TrackingStatus status, std::string_view idfa) {
    // Sends the status by name, so changing a name changes the reported data.
    Track("AppleAdTrackingTransparencyEvent", {{"adTrackingStatus", NameOf(status)}, {"idfa", idfa}});
}

void QuorvantAppleAdNetworkAnalytics::Track(std::string_view event, const Dictionary &values) const {
    // Asks for the tracker on each call. While there is none, the event is dropped and not kept
    // for later.
    if (gs::analytics::Analytics *analytics = tracker())
        analytics->TrackEvent(event, values, true);
}

static CommonSdk::Logger &NullAnalyticsLog() {
    // The name is a literal and doesn't follow the C++ namespace.
    return CommonSdk::LoggerManager::GetLogger("Kelvane.AppleAdNetworkSdk.NullAppleAdNetworkAnalytics");
}

void NullAppleAdNetworkAnalytics::RegisterAttribution() { NullAnalyticsLog().Info("RegisterAttribution"); }

// The reason is left unnamed because the log omits it.
void NullAppleAdNetworkAnalytics::UpdateConversionScore(int32_t conversionScore, std::string_view) {
    NullAnalyticsLog().Info("Conversion Score: {0}", conversionScore);
}

void NullAppleAdNetworkAnalytics::ShowConsentDialog(TrackingStatus status, std::string_view idfa) {
    NullAnalyticsLog().Info("TrackingStatus: {0}, idfa: {1}", NameOf(status), idfa);
}

// The names are spelled apart from the enumerators, so a new status needs its pair here too.
DESCRIBED_ENUM(TrackingStatus, "Kelvane.AppleAdNetworkSdk.TrackingStatus", {"Unsupported", TrackingStatus::Unsupported},
               {"NotDetermined", TrackingStatus::NotDetermined}, {"Restricted", TrackingStatus::Restricted},
               {"Denied", TrackingStatus::Denied}, {"Authorized", TrackingStatus::Authorized})

}
