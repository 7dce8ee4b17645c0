#pragma once

#include "NotificationsSdk/AndroidNotificationService.h"
#include "NotificationsSdk/NotificationsScheduler.h"
#include "PluginCoreSdk/AbstractPluginContext.h"

namespace Kelvane::NotificationsSdk {

// The answer to a request for the permission, from plug-ins that answer by a callback. This library's plug-in sends an
// event instead.
struct PostNotificationPermissionResult final : PluginCore::PluginMessage {
    static void Describe(TypeDescription<PostNotificationPermissionResult> type);

    bool result = false;
};

// Asks for the permission, schedules notifications, and records those that have opened the app. The device's push token
// goes to the game services as the identifier "deviceToken".
class Notifications : public PluginCore::AbstractPluginContext, public INotificationsService {
public:
    static constexpr std::string_view PermissionStatusKey = "Kelvane.NotificationsSdk.NotificationsPermissionStatus";
    static constexpr std::string_view EnabledKey = "Kelvane.NotificationsSdk.Enabled";

    // The data of the event that answers a request.
    struct NotificationsPermissionRequestResult final : PluginCore::PluginMessage {
        static void Describe(TypeDescription<NotificationsPermissionRequestResult> type);

        NotificationsPermissionStatus Status{};
    };

    // The configuration may be null. Without a tracker, the client makes an Av1AnalyticsTracker for the app.
    Notifications(int32_t appId, const std::optional<FirebaseOptions> &options,
                  std::shared_ptr<const NotificationsConfig> config,
                  std::shared_ptr<IAnalyticsTracker> tracker = nullptr);
    ~Notifications() override;

    IAndroidService *AndroidService() const override { return androidService; }
    const std::vector<NotificationInfoPtr> &GetOpeningNotifications() const override { return openingNotifications; }

    // --- The permission ---

    NotificationsPermissionStatus GetNotificationsPermissionStatus() override;
    // Answers at once if there is a push token. Ignores showRationale, as the phone itself decides about the rationale.
    void RequestNotificationsPermission(const PermissionHandler &onRequestFinalized, bool showRationale) override;
    bool ShouldShowRequestNotificationsPermissionRationale() override {
        return service->ShouldShowRequestNotificationsPermissionRationale();
    }
    bool NotificationsAllowed() override { return service->NotificationsAllowed(); }

    // Always true, unless the configuration lets the game change it.
    bool IsEnabled() override;
    void Enable() override;
    void Disable() override;

    std::string GetPushToken() override;
    void RegisterForRemoteNotifications(const TokenHandler &registeredCallback) override;
    void UnregisterForRemoteNotifications() override;

    // --- Sending: -1 for what is not scheduled, such as a time that has passed ---

    int32_t SendNotification(const NotificationWrapper &notification) override;
    int32_t SendRepeatingNotification(const NotificationWrapper &notification, RepeatInterval interval) override;
    int32_t Send(const std::string &title, const std::string &message, const DateTime &time,
                 const Initializer &initializer = {}) override;
    int32_t Send(RepeatInterval interval, const std::string &title, const std::string &message, const DateTime &time,
                 const Initializer &initializer = {}) override;
    void CancelNotification(int32_t id) override { service->CancelNotification(id); }
    void ClearNotifications() override { service->ClearNotifications(); }
    void CancelAllLocalNotifications() override { service->CancelAllLocalNotifications(); }

    void ClearBadgeCount() override { service->ClearBadgeCount(); }
    void SetBadgeCount(int32_t count) override { service->SetBadgeCount(count); }
    std::vector<int32_t> GetActiveNotificationsIds() override { return service->GetActiveNotificationsIds(); }

    void SubscribeToAndroidNotifications(const Handler &callback) override {
        OnAndroidNotificationReceived.push_back(callback);
    }
    void UnsubscribeFromAndroidNotifications() override { OnAndroidNotificationReceived.clear(); }

    void OnEventReceived(const PluginCore::PluginEvent &event) override;

private:
    static constexpr int32_t enabledValue = 0;
    static constexpr int32_t disabledValue = -1;

    void CreateService(const std::optional<FirebaseOptions> &options, const NotificationsConfig *config);
    void OnPermissionRequestFinalized(NotificationsPermissionStatus status);
    static void StorePermissionStatus(NotificationsPermissionStatus status);
    static void SetTokenIdentifier(const std::string &token);
    static bool CanScheduleNotification(const NotificationWrapper &notification);

    void NotificationCallback(const NotificationContainer &message);
    void HandlePauseStatus(bool isPaused);
    void HandleOpeningNotifications();
    void AutoClearBadgeCount();

    const std::shared_ptr<IAnalyticsTracker> tracker;
    const PluginCore::PluginContext pluginContext;
    // If Platform::IsEditor is true, the scene owns the service, and this pointer doesn't delete it.
    std::shared_ptr<INotificationService> service;
    IAndroidService *androidService = nullptr;
    PermissionHandler pendingResult;

    std::vector<NotificationInfoPtr> openingNotifications;
    std::vector<Handler> OnAndroidNotificationReceived;

    const bool autoClearBadgeCount;
    const bool allowEnableDisableInRuntime;
    Ref<AppLifecycle> lifecycle;
    std::optional<NotificationsScheduler> scheduler;
};

}
