/*
 * Decides which reminders are sent when the app is paused, and when they are due. Construction
 * clears old reminders and waits for the app to be initialised; only then are the allowed hours
 * read and pauses followed. Each pause event leads through OnPause to QueueNotifications, which
 * filters, dates and sends. The base class builds a whole queue first, while
 * LocalNotificationsScheduler treats the reminders one by one and copes with bad times.
 */
#include "Game/Notifications/Schedulers.h"

#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/INotificationsConfig.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "NotificationsSdk/NotificationsScheduler.h"

namespace Tarrowby {

using namespace Norvex;

const INotificationsConfig &DefaultScheduler::Settings() {
    return Require(Services::Config()->Get<INotificationsConfig>(), "notifications");
}

DefaultScheduler::DefaultScheduler(const Config &config, INotifier &notifier)
    : Notifications(config.Notifications), notifier(notifier) {
    // Reminders from an earlier run of the app may still be waiting, and no pause event would
    // remove them before the first one arrives.
    notifier.CancelAllLocal();
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, {this, [this] { OnAppInitialized(); }});
}

void DefaultScheduler::OnAppInitialized() {
    QueueEnableTime = TimeSpan::Parse(Settings().QueueStartTime());
    QueueDisableTime = TimeSpan::Parse(Settings().QueueEndTime());
    FollowPauses();
}

// Called last by both versions of OnAppInitialized, so that no pause is handled before the hours
// have been read. An override that leaves it out would never queue anything.
void DefaultScheduler::FollowPauses() {
    Services::Event()->AddEventHandler<ApplicationPauseEvent>(this, &DefaultScheduler::OnPause);
}

void DefaultScheduler::OnPause(ApplicationPauseEvent &event) {
    // Runs for both kinds of event. On a pause it comes before queueing, so that two pauses in a
    // row don't send the same reminders twice.
    notifier.CancelAllLocal();
    if (event.paused)
        QueueNotifications();
}

void DefaultScheduler::QueueNotifications() {
    for (const NotificationDatePair &pair : CreateQueue())
        notifier.Send(pair);
}

std::vector<NotificationDatePair> DefaultScheduler::CreateQueue() {
    // Taken once, so that all reminders are dated from the same moment.
    const DateTime now = DateTime::Now();
    std::vector<NotificationDatePair> queue;
    for (const Ref<INotification> &notification : Notifications)
        if (notification && CanQueue(*notification))
            queue.push_back(DueTime(*notification, now));
    // Reminders with equal dates keep their order from the configuration.
    std::ranges::stable_sort(queue, {}, &NotificationDatePair::date);
    std::erase_if(queue, [this](NotificationDatePair &pair) { return !AdjustToQueueableHours(pair).IsInTime(); });
    return queue;
}

// The pair only points to the notification, which the scheduler's constant list keeps.
NotificationDatePair DefaultScheduler::DueTime(INotification &notification, const DateTime &now) {
    const std::optional<DateTime> end = notification.GetEndTime(now);
    return {notification.GetInitialQueueTime(now), &notification, end};
}

// The configuration is asked first, and anew each time. A reminder whose id isn't listed there is
// never asked for its own opinion.
bool DefaultScheduler::CanQueue(INotification &notification) {
    return std::ranges::count(Settings().LocalNotifications(), notification.ID()) > 0 && notification.CanQueue();
}

// Changes the pair in place and returns it, so that IsInTime can be called on the result. The end
// is not moved.
NotificationDatePair &DefaultScheduler::AdjustToQueueableHours(NotificationDatePair &pair) const {
    pair.date = Kelvane::NotificationsSdk::DateTimeHelper::AdjustToHours(pair.date, QueueEnableTime, QueueDisableTime);
    return pair;
}

// --- The game's own scheduler ---

static void ReadTimeOfDay(TimeSpan &time, const std::string &text, std::string_view name) {
    if (const std::optional<TimeSpan> parsed = TimeSpan::TryParse(text))
        time = *parsed;
    else
        Services::GetLogger<LocalNotificationsScheduler>().Error("Could not parse queue {0} time: {1}", name, text);
}

// A time that can't be parsed is logged and leaves its field unchanged, so the other one is still
// read and pauses are still followed.
void LocalNotificationsScheduler::OnAppInitialized() {
    ReadTimeOfDay(QueueEnableTime, Settings().QueueStartTime(), "start");
    ReadTimeOfDay(QueueDisableTime, Settings().QueueEndTime(), "end");
    FollowPauses();
}

static void LogOverflow(const INotification &notification) {
    const auto *event = dynamic_cast<const EventNotification *>(&notification);
    if (event)
        Services::GetLogger<LocalNotificationsScheduler>().Error("Notification ({0}) Delay ({1}) caused an overflow",
                                                                 Type::OfObject(*event).Name(), event->Delay());
}

void LocalNotificationsScheduler::QueueNotifications() {
    const DateTime now = DateTime::Now();
    for (const Ref<INotification> &notification : Notifications) {
        if (!notification || !CanQueue(*notification))
            continue;
        NotificationDatePair pair;
        try {
            pair = DueTime(*notification, now);
            AdjustToQueueableHours(pair);
        } catch (const std::exception &) {
            // Ends the whole loop, but reminders that were already sent stay queued.
            return LogOverflow(*notification);
        }
        // Tested after the adjustment: a reminder moved from 21:00 to 09:00 the next day is
        // dropped if its subject ends at 22:00.
        if (!pair.IsInTime())
            continue;
        // A date equal to now still counts as valid.
        if (pair.date >= now)
            notifier.Send(pair);
        else
            Services::GetLogger<LocalNotificationsScheduler>().Warn(
                "Attempted to schedule a local notification in the past. Title: {0}, Date: {1}", notification->Title(),
                ToText(pair.date));
    }
}

void DefaultScheduler::Describe(TypeDescription<DefaultScheduler> type) {
    type.Interface<IScheduler>().Constructor<const Config &, INotifier &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void LocalNotificationsScheduler::Describe(TypeDescription<LocalNotificationsScheduler> type) {
    type.Base<DefaultScheduler>().Constructor<const Config &, INotifier &>();
}
DESCRIBED_TYPE(DefaultScheduler, "Tarrowby.DefaultScheduler")
DESCRIBED_TYPE(LocalNotificationsScheduler, "Tarrowby.LocalNotificationsScheduler")

}
