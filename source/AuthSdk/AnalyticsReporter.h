#pragma once

#include "AuthSdk/Credentials.h"
#include "Foundation/Signal.h"

namespace gs::analytics {
class Analytics;
}

// How logins, links and unlinks have gone, for the game's analytics.
namespace Kelvane::AuthSdk::Analytics {

class IAnalyticsReporter {
public:
    using Text = std::optional<std::string>;

    virtual ~IAnalyticsReporter() = default;
    virtual void SendLoginAnalytics(const Text &playerId, const Text &provider, LoginResultStatus status) = 0;
    virtual void SendLinkAnalytics(const Text &playerId, const Text &provider, LinkResultStatus status, bool force) = 0;
    virtual void SendUnLinkAnalytics(const Text &playerId, const Text &provider, UnlinkResultStatus status) = 0;

    void SendLoginAnalytics(const Text &playerId, const AuthCredentials &credentials, LoginResultStatus status) {
        SendLoginAnalytics(playerId, credentials.IdentityProvider(), status);
    }
    void SendLinkAnalytics(const Text &playerId, const AuthCredentials &credentials, LinkResultStatus status,
                           bool force) {
        SendLinkAnalytics(playerId, credentials.IdentityProvider(), status, force);
    }
    void SendUnLinkAnalytics(const Text &playerId, const AuthCredentials &credentials, UnlinkResultStatus status) {
        SendUnLinkAnalytics(playerId, credentials.IdentityProvider(), status);
    }
};

// Reports to the analytics of the game-services client. Reports that name no account provider are dropped.
class QuorvantAnalyticsReporter final : public IAnalyticsReporter {
public:
    // `tracker` is called for each report. It may return null, as the tracker ends with the game-services client.
    explicit QuorvantAnalyticsReporter(Delegate<gs::analytics::Analytics *()> tracker) : tracker(std::move(tracker)) {}

private:
    void SendLoginAnalytics(const Text &playerId, const Text &provider, LoginResultStatus status) override;
    void SendLinkAnalytics(const Text &playerId, const Text &provider, LinkResultStatus status, bool force) override;
    void SendUnLinkAnalytics(const Text &playerId, const Text &provider, UnlinkResultStatus status) override;
    void Track(const Text &playerId, const Text &provider, std::string_view operation, std::string_view result) const;

    const Delegate<gs::analytics::Analytics *()> tracker;
};

class NullAnalyticsReporter final : public IAnalyticsReporter {
    void SendLoginAnalytics(const Text &, const Text &, LoginResultStatus) override {}
    void SendLinkAnalytics(const Text &, const Text &, LinkResultStatus, bool) override {}
    void SendUnLinkAnalytics(const Text &, const Text &, UnlinkResultStatus) override {}
};

}
