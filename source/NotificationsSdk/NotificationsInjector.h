#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "Foundation/Uri.h"
#include "NotificationsSdk/Notifications.h"

namespace Kelvane::NotificationsSdk {

// Tells the push-tracking service of every notification that has opened the app. Failures are only logged.
class Av1AnalyticsTracker final : public IAnalyticsTracker {
public:
    enum class EventCd : int32_t { OPEN_PUSH, SEND_PUSH };

    explicit Av1AnalyticsTracker(int32_t appId) : appId(appId) {}
    void TrackOpeningNotification(const NotificationInfo &info) override;
    // The address of the tracking request.
    Uri GenerateGet(const NotificationInfo &info) const;

private:
    const int32_t appId;
};

class NotificationsService final : public Notifications {
public:
    NotificationsService(int32_t appId, const std::shared_ptr<IAnalyticsTracker> &tracker,
                         const std::shared_ptr<const NotificationsConfig> &config,
                         const std::optional<FirebaseOptions> &options)
        : Notifications(appId, options, config, tracker) {}
};

class NotificationsInjector final : public CommonSdk::ServiceInjector<INotificationsService> {
public:
    // The configuration may be null.
    NotificationsInjector(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config);
    // Returns the scope's injector, which is made at the first call.
    static std::shared_ptr<CommonSdk::IServiceInjector<INotificationsService>>
    Create(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config, const CommonSdk::ScopePtr &scope);

    CommonSdk::Holder<IAnalyticsTracker> AnalyticsTracker;
};

// Creates the notifications client, and gives the game access to it.
struct HostsideNotificationsService {
    // Until the current scope is disposed, further calls do nothing.
    static void Init(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config = nullptr);
    // Throws an InvalidOperationError before Init.
    static std::shared_ptr<INotificationsService> Service();
};

}
