#include "AuthSdk/AnalyticsReporter.h"

#include "GameServices/analytics/Analytics.h"

namespace Kelvane::AuthSdk::Analytics {

static std::string_view OutcomeOf(auto status) { return status == decltype(status)::Success ? "Success" : "Fail"; }

void QuorvantAnalyticsReporter::SendLoginAnalytics(const Text &playerId, const Text &provider,
                                                   LoginResultStatus status) {
    Track(playerId, provider, "Login", OutcomeOf(status));
}

void QuorvantAnalyticsReporter::SendLinkAnalytics(const Text &playerId, const Text &provider, LinkResultStatus status,
                                                  bool force) {
    const bool isTaken = status == LinkResultStatus::AccountLinkedToAnotherPlayer;
    Track(playerId, provider, force ? "ForceLink" : "Link",
          isTaken ? "FailCredLinkedToOtherPlayer" : OutcomeOf(status));
}

void QuorvantAnalyticsReporter::SendUnLinkAnalytics(const Text &playerId, const Text &provider,
                                                    UnlinkResultStatus status) {
    Track(playerId, provider, "Unlink", OutcomeOf(status));
}

void QuorvantAnalyticsReporter::Track(const Text &playerId, const Text &provider, std::string_view operation,
                                      std::string_view result) const {
    gs::analytics::Analytics *analytics = tracker();
    if (!provider || !analytics)
        return;
    analytics->TrackEvent("USER_AUTHENTICATION",
                          {{"playerId", playerId ? Value(*playerId) : Value()},
                           {"identityProvider", *provider},
                           {"authenticationOperation", operation},
                           {"authenticationResult", result}},
                          true);
}

}
