#pragma once

#include "Game/Notifications/Notifiers.h"

namespace Norvex {
class INotificationsConfig;
struct ApplicationPauseEvent;
}

namespace Tarrowby {

class IScheduler {
public:
    virtual ~IScheduler() = default;
};

// Queues the reminders when the app goes to the background, and cancels them when it returns, so that old and new ones
// never mix. Each waits for the hours of the day that the configuration allows, and is left out if its subject is over
// by then.
class DefaultScheduler : public IScheduler, public Target {
public:
    struct Config {
        std::vector<Ref<INotification>> Notifications;
    };

    // Must be created before the app is initialised. Later, the constructor would call OnAppInitialized itself, and so
    // miss that of a subclass.
    DefaultScheduler(const Config &config, INotifier &notifier);

    static void Describe(TypeDescription<DefaultScheduler> type);

protected:
    virtual void OnAppInitialized();
    virtual void OnPause(Norvex::ApplicationPauseEvent &event);
    virtual void QueueNotifications();
    // Returns the reminders to send, sorted by time. All times are within the allowed hours.
    virtual std::vector<NotificationDatePair> CreateQueue();
    virtual bool CanQueue(INotification &notification);
    virtual NotificationDatePair &AdjustToQueueableHours(NotificationDatePair &pair) const;
    static NotificationDatePair DueTime(INotification &notification, const DateTime &now);

    static const Norvex::INotificationsConfig &Settings();
    void FollowPauses();

    const std::vector<Ref<INotification>> Notifications;
    INotifier &notifier;
    // The first and the last time of day for notifications.
    TimeSpan QueueEnableTime;
    TimeSpan QueueDisableTime;
};

// The game's own scheduler. Queues the reminders in the order of `Notifications`, not by time. After a reminder whose
// time is invalid, no others are queued.
class LocalNotificationsScheduler final : public DefaultScheduler {
public:
    using DefaultScheduler::DefaultScheduler;

    static void Describe(TypeDescription<LocalNotificationsScheduler> type);

protected:
    void OnAppInitialized() override;
    void QueueNotifications() override;
};

}
