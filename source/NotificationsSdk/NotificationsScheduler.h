#pragma once

#include "Hostside/Scene/Component.h"
#include "NotificationsSdk/NotificationsConfig.h"

namespace Kelvane::NotificationsSdk {

// Signals that the app has started, and that it goes to the background (true) or comes back.
class AppLifecycle final : public Component {
public:
    static void Describe(TypeDescription<AppLifecycle> type);

    Signal<AppLifecycle> ApplicationStarted;
    Signal<AppLifecycle, bool> ApplicationPaused;

protected:
    void OnStart() override { ApplicationStarted.Raise(); }
    void OnApplicationPause(bool newState) override;

private:
    bool isPaused = false;
};

// Queues the notifications that the client is set up with.
class NotificationsScheduler final : public Target {
public:
    // The configuration may be none. The client outlives it.
    NotificationsScheduler(IClientNotificationService &client, AppLifecycle &lifecycle,
                           std::shared_ptr<const NotificationsConfig> config);

private:
    void OnPause(bool isPaused);
    void QueueNotifications();
    NotificationsConfig::NotificationList CreateQueue() const;

    IClientNotificationService &client;
    const std::shared_ptr<const NotificationsConfig> config;
};

struct DateTimeHelper {
    // From now, cut to whole units; negative for the past. The time is local.
    static int64_t MsUntil(const DateTime &time);
    static int32_t SecondsUntil(const DateTime &time);
    // Since 1970.
    static int64_t SecondsNow();
    static int64_t MsSinceEpoch(const DateTime &time);

    // The same time if it lies between these two times of day, else the next start.
    static DateTime AdjustToHours(const DateTime &time, TimeSpan start, TimeSpan end);
};

// In seconds; a month has 30 days. An unknown interval is an ArgumentError.
int64_t SecondsOf(RepeatInterval interval);

}
