/*
 * Times notifications with coroutines, so that scheduling can be tried without a device. Sending
 * one starts a routine, and the routine's place in the list gives the id that cancelling takes.
 * When the wait is over, the notification joins the alerts and a signal tells listeners to read
 * them again. Clicking an alert removes it and keeps its data for GetNotificationInfo. Token and
 * permission requests are answered before the call returns, and the badge methods only log.
 */
#include "NotificationsSdk/HostsideNotificationService.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Describe.h"
#include "NotificationsSdk/NotificationsScheduler.h"

namespace Kelvane::NotificationsSdk {

static void LogUnsupported() { CommonSdk::LoggerManager::GetLogger<HostsideNotificationService>().Info("UNSUPPORTED"); }

// --- Scheduling ---

int32_t HostsideNotificationService::Run(const Routine &routine) {
    // The id is the list's size after the push, so the first routine gets 1 and sits at index 0.
    routines.push_back(StartRoutine(routine));
    return int32_t(routines.size());
}

int32_t HostsideNotificationService::SendNotification(const NotificationWrapper &notification) {
    return Run(ShowLater(notification, float(DateTimeHelper::SecondsUntil(notification.NotifTime))));
}

int32_t HostsideNotificationService::SendRepeatingNotification(const NotificationWrapper &notification,
                                                               RepeatInterval interval) {
    return Run(ShowAgainAndAgain(notification, float(DateTimeHelper::SecondsUntil(notification.NotifTime)),
                                 float(SecondsOf(interval))));
}

// The notification is taken by value because the routine outlives the call that started it. A
// reference could point to a destroyed object after the wait.
Routine HostsideNotificationService::ShowLater(NotificationWrapper notification, float seconds) {
    co_await WaitForSecondsRealtime(seconds);
    Show(notification);
}

Routine HostsideNotificationService::ShowAgainAndAgain(NotificationWrapper notification, float seconds,
                                                       float interval) {
    co_await WaitForSecondsRealtime(seconds);
    // The loop has no end of its own. The routine runs until CancelNotification or
    // CancelAllLocalNotifications stops it.
    while (true) {
        co_await WaitForSecondsRealtime(interval);
        Show(notification);
    }
}

void HostsideNotificationService::CancelNotification(int32_t id) {
    if (id < 1 || size_t(id) > routines.size())
        throw OutOfRangeError("There is no notification " + ToText(id));
    // The stopped routine stays in the list, because erasing it would shift the later ones and
    // make their ids name the wrong routine.
    routines[size_t(id) - 1].Stop();
}

void HostsideNotificationService::CancelAllLocalNotifications() {
    // The list is emptied before the routines are stopped, and numbering starts again at 1. Alerts
    // that are already shown stay.
    for (const Routine &routine : std::exchange(routines, {}))
        routine.Stop();
}

// --- Due notifications ---

void HostsideNotificationService::Show(const NotificationWrapper &notification) {
    alerts.push_back(notification);
    OnAlertsChanged.Raise();
}

void HostsideNotificationService::Click(size_t alert) {
    // The data must be copied before the alert is erased. A bad index makes at() throw before
    // anything has changed.
    lastClickedUserInfo = Value(alerts.at(alert).UserInfo).Clone().AsDictionary();
    alerts.erase(alerts.begin() + ptrdiff_t(alert));
    OnAlertsChanged.Raise();
}

NotificationInfoPtr HostsideNotificationService::GetNotificationInfo() {
    return std::make_shared<NotificationInfo>(false, lastClickedUserInfo);
}

// --- Token, permission and badge ---

void HostsideNotificationService::RegisterForRemoteNotifications(const TokenHandler &registeredCallback) {
    // The flag is set before the handler runs, so a handler that calls GetPushToken already gets
    // the token.
    isRegisteredForRemote = true;
    registeredCallback(std::string(Token));
}

void HostsideNotificationService::RequestNotificationsPermission(const PermissionHandler &onRequestFinalized, bool) {
    isRegisteredForRemote = true;
    onRequestFinalized(NotificationsPermissionStatus::Allowed, std::string(Token));
}

void HostsideNotificationService::ClearBadgeCount() { LogUnsupported(); }
void HostsideNotificationService::SetBadgeCount(int32_t) { LogUnsupported(); }
// The empty list reads as nothing being shown, so Notifications::AutoClearBadgeCount goes on to
// ClearBadgeCount.
std::vector<int32_t> HostsideNotificationService::GetActiveNotificationsIds() {
    LogUnsupported();
    return {};
}

void RoutineRunner::Describe(TypeDescription<RoutineRunner> type) { type.Base<Component>(); }
void HostsideNotificationService::Describe(TypeDescription<HostsideNotificationService> type) {
    type.Base<RoutineRunner>();
}
DESCRIBED_TYPE(RoutineRunner, "Kelvane.NotificationsSdk.RoutineRunner")
DESCRIBED_TYPE(HostsideNotificationService, "Kelvane.NotificationsSdk.HostsideNotificationService")

}
