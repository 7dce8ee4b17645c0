#pragma once

#include "Hostside/Scene/Component.h"
#include "NotificationsSdk/INotificationsService.h"

namespace Kelvane::NotificationsSdk {

// The component that runs the routines of a service.
class RoutineRunner : public Component {
public:
    static void Describe(TypeDescription<RoutineRunner> type);
};

// Replaces the phone in the editor. Due notifications are shown on the screen, as a column of buttons. The one that was
// pressed last counts as the notification that opened the app.
class HostsideNotificationService final : public RoutineRunner, public INotificationService {
public:
    static constexpr std::string_view Token = "editor-token";

    // The ids count from 1.
    int32_t SendNotification(const NotificationWrapper &notification) override;
    int32_t SendRepeatingNotification(const NotificationWrapper &notification, RepeatInterval interval) override;
    // Throws an OutOfRangeError for an id that was never given.
    void CancelNotification(int32_t id) override;
    void ClearNotifications() override { CancelAllLocalNotifications(); }
    void CancelAllLocalNotifications() override;
    bool ShouldShowRequestNotificationsPermissionRationale() override { return false; }
    NotificationInfoPtr GetNotificationInfo() override;
    void RegisterForRemoteNotifications(const TokenHandler &registeredCallback) override;
    void RequestNotificationsPermission(const PermissionHandler &onRequestFinalized, bool showRationale) override;
    void UnregisterForRemoteNotifications() override { isRegisteredForRemote = false; }
    std::string GetPushToken() override { return isRegisteredForRemote ? std::string(Token) : ""; }
    void ClearBadgeCount() override;
    void SetBadgeCount(int32_t count) override;
    std::vector<int32_t> GetActiveNotificationsIds() override;
    bool NotificationsAllowed() override { return true; }

    // --- Due notifications, oldest first ---

    const std::vector<NotificationWrapper> &Alerts() const { return alerts; }
    void Click(size_t alert);
    Signal<HostsideNotificationService> OnAlertsChanged;

    static void Describe(TypeDescription<HostsideNotificationService> type);

private:
    int32_t Run(const Routine &routine);
    Routine ShowLater(NotificationWrapper notification, float seconds);
    Routine ShowAgainAndAgain(NotificationWrapper notification, float seconds, float interval);
    void Show(const NotificationWrapper &notification);

    std::vector<NotificationWrapper> alerts;
    std::vector<Routine> routines;
    Dictionary lastClickedUserInfo = nullptr;
    bool isRegisteredForRemote = false;
};

}
