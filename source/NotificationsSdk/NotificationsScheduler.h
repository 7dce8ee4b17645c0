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

// Queues the configuration's notifications when the app goes to the background.
class NotificationsScheduler final : public Target {
public:
    // The configuration may be null. The client must outlive this object.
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
    // The whole milliseconds or seconds from now to a local time; negative for the past.
    static int64_t MsUntil(const DateTime &time);
    static int32_t SecondsUntil(const DateTime &time);
    // Since 1970.
    static int64_t SecondsNow();
    static int64_t MsSinceEpoch(const DateTime &time);

    // Returns the time itself if it lies between these two times of day, otherwise the next start.
    static DateTime AdjustToHours(const DateTime &time, TimeSpan start, TimeSpan end);
};

// In seconds; a month has 30 days. Throws an ArgumentError for an unknown interval.
int64_t SecondsOf(RepeatInterval interval);

}
