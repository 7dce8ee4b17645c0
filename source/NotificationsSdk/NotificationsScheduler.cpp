#include "NotificationsSdk/NotificationsScheduler.h"

#include "Foundation/Describe.h"

namespace Kelvane::NotificationsSdk {

// The engine also calls this once before the start, when nothing has changed.
void AppLifecycle::OnApplicationPause(bool newState) {
    if (std::exchange(isPaused, newState) != newState)
        ApplicationPaused.Raise(newState);
}

void AppLifecycle::Describe(TypeDescription<AppLifecycle> type) { type.Base<Component>(); }
DESCRIBED_TYPE(AppLifecycle, "Kelvane.NotificationsSdk.AppLifecycle")

NotificationsScheduler::NotificationsScheduler(IClientNotificationService &client, AppLifecycle &lifecycle,
                                               std::shared_ptr<const NotificationsConfig> givenConfig)
    : client(client), config(std::move(givenConfig)) {
    if (config && !config->LocalNotifications.empty())
        lifecycle.ApplicationPaused.Add(Delegate(this, &NotificationsScheduler::OnPause));
}

void NotificationsScheduler::OnPause(bool isPaused) {
    if (isPaused)
        QueueNotifications();
    else
        client.CancelAllLocalNotifications();
}

void NotificationsScheduler::QueueNotifications() {
    if (!client.IsEnabled())
        return;
    for (const auto &notification : CreateQueue())
        client.SendNotification(*notification);
}

NotificationsConfig::NotificationList NotificationsScheduler::CreateQueue() const {
    NotificationsConfig::NotificationList queue;
    for (const auto &notification : config->LocalNotifications) {
        if (!notification->CanQueue())
            continue;
        notification->NotifTime = DateTimeHelper::AdjustToHours(notification->GetInitialQueueTime(DateTime::Now()),
                                                                config->QueueStartTime, config->QueueEndTime);
        queue.push_back(notification);
    }
    std::ranges::stable_sort(queue, {}, [](const auto &notification) { return notification->NotifTime; });
    return queue;
}

// Puts `time` off until the next `start` if it lies outside these hours. Allows for summer time that begins or ends
// meanwhile, since the phone is only told how long to wait.
DateTime DateTimeHelper::AdjustToHours(const DateTime &time, TimeSpan start, TimeSpan end) {
    const DateTime now = DateTime::Now(), utcNow = DateTime::UtcNow();
    const DateTime shown = (utcNow + (time - now)).ToLocal();
    const bool isEarly = shown.TimeOfDay() < start;
    if (!isEarly && shown.TimeOfDay() <= end)
        return time;
    const DateTime morning = shown.Date().AddDays(isEarly ? 0 : 1) + start;
    return now + (morning.ToUtc() - utcNow);
}

int64_t DateTimeHelper::MsUntil(const DateTime &time) {
    return (time - DateTime::Now()).Ticks() / TimeSpan::TicksPerMillisecond;
}
int32_t DateTimeHelper::SecondsUntil(const DateTime &time) { return int32_t(MsUntil(time) / 1000); }
int64_t DateTimeHelper::SecondsNow() { return DateTime::UtcNow().UnixSeconds(); }
int64_t DateTimeHelper::MsSinceEpoch(const DateTime &time) { return time.UnixMilliseconds(); }

int64_t SecondsOf(RepeatInterval interval) {
    switch (interval) {
    case RepeatInterval::Month:
        return 30 * 24 * 3600;
    case RepeatInterval::Day:
        return 24 * 3600;
    case RepeatInterval::Hour:
        return 3600;
    case RepeatInterval::Minute:
        return 60;
    case RepeatInterval::Second:
        return 1;
    case RepeatInterval::Week:
        return 7 * 24 * 3600;
    }
    throw ArgumentError(NameOf(interval) + " not supported!");
}

}
