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

// Queues the reminders whenever the app goes to the background, within the hours of the day that the configuration
// allows. Cancels them when the app returns, so the phone never holds old and new ones together. Leaves out a reminder
// that would have to wait until its subject is over.
class DefaultScheduler : public IScheduler, public Target {
public:
    struct Config {
        std::vector<Ref<INotification>> Notifications;
    };

    // Must be created while the app is being installed, since its work begins at OnAppInitialized.
    DefaultScheduler(const Config &config, INotifier &notifier);

    static void Describe(TypeDescription<DefaultScheduler> type);

protected:
    virtual void OnAppInitialized();
    virtual void OnPause(Norvex::ApplicationPauseEvent &event);
    virtual void QueueNotifications();
    // Sorted by time, before the times are moved into the allowed hours.
    virtual std::vector<NotificationDatePair> CreateQueue();
    virtual bool CanQueue(INotification &notification);
    virtual NotificationDatePair &AdjustToQueueableHours(NotificationDatePair &pair) const;
    static NotificationDatePair DueTime(INotification &notification, const DateTime &now);

    static const Norvex::INotificationsConfig &Settings();
    void FollowPauses();

    const std::vector<Ref<INotification>> Notifications;
    INotifier &notifier;
    // Times of day. Both belong to the allowed hours.
    TimeSpan QueueEnableTime;
    TimeSpan QueueDisableTime;
};

// The game's own scheduler. Keeps the order of the list. After a reminder whose time is invalid, no others are queued.
class LocalNotificationsScheduler final : public DefaultScheduler {
public:
    using DefaultScheduler::DefaultScheduler;

    static void Describe(TypeDescription<LocalNotificationsScheduler> type);

protected:
    void OnAppInitialized() override;
    void QueueNotifications() override;
};

}
