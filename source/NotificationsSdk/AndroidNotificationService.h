#pragma once

#include "NotificationsSdk/NotificationsConfig.h"
#include "PluginCoreSdk/PluginContext.h"

namespace Kelvane::NotificationsSdk {

// Names the project that sends remote notifications.
struct FirebaseOptions {
    std::string ApiKey;
    std::string AppId;
    std::string GcmSenderId;
    std::string DatabaseUrl;
    std::string ProjectId;
    std::string StorageBucket;
};

// The phone's native plug-in for notifications, created by its ClassName. Records and lists go through it as JSON.
class IHostsideNotificationManager {
public:
    static constexpr std::string_view ClassName = "com.kelvane.notifications.HostsideNotificationManager";
    // The event that answers a request for the permission. Its data is {"Status": n}.
    static constexpr std::string_view PermissionRequestFinalized = "PERMISSION_REQ_FINALIZED";
    static constexpr std::string_view RegisterError = "REGISTER-ERROR";

    struct Notification {
        int64_t millisecondsUntil;
        std::string title;
        std::string message;
        std::string channelId;
        // The notification's data as JSON, or "null".
        std::string userInfo;
        std::string_view packageIdentifier;
        std::string extraParams;
        std::string customization;
    };

    virtual ~IHostsideNotificationManager() = default;
    // Must be called first. The callback gets a NotificationContainer for each notification that is opened while the
    // app runs.
    virtual void open(std::shared_ptr<PluginCore::IHostsidePluginContext> context, int64_t callbackId,
                      const std::optional<FirebaseOptions> &options) = 0;

    virtual int32_t setNotification(const Notification &notification) = 0;
    virtual int32_t setRepeatingNotification(const Notification &notification, int64_t intervalSeconds) = 0;
    virtual void cancelPendingNotification(int32_t id) = 0;
    virtual void clearShowingNotifications() = 0;
    virtual void cancelAllNotifications() = 0;
    // The notification that has opened the app: {"push": false, "userInfo": "{...}"}. Returned only once, then the text
    // is empty.
    virtual std::string getNotification() = 0;
    virtual std::string getActiveNotificationsIds() = 0;

    virtual bool notificationsAllowed() = 0;
    virtual bool shouldShowRequestNotificationsPermissionRationale() = 0;
    virtual void requestNotificationsPermission() = 0;
    virtual void registerForRemoteNotifications() = 0;
    virtual void unregisterForRemoteNotifications() = 0;
    virtual std::string getDeviceToken() = 0;

    virtual void setChannelGroup(const std::string &channel) = 0;
    virtual void deleteChannelGroup(const std::string &channelId) = 0;
    virtual void setDefaultChannelGroup(const std::string &channel) = 0;
    // {"channels": [...]}
    virtual std::string getNotificationChannels() = 0;

    virtual void clearBadgeCount() = 0;
    virtual void setBadgeCount(int32_t count) = 0;
};

class AndroidNotificationService final : public INotificationService, public IAndroidService {
public:
    // Throws a MissingReferenceError if the program has no native side. The configuration may be null.
    AndroidNotificationService(const PluginCore::PluginContext &context, int64_t callbackId,
                               const std::optional<FirebaseOptions> &options, const NotificationsConfig *config);

    int32_t SendNotification(const NotificationWrapper &notification) override;
    int32_t SendRepeatingNotification(const NotificationWrapper &notification, RepeatInterval interval) override;
    void CancelNotification(int32_t id) override { manager->cancelPendingNotification(id); }
    void ClearNotifications() override { manager->clearShowingNotifications(); }
    void CancelAllLocalNotifications() override { manager->cancelAllNotifications(); }
    bool ShouldShowRequestNotificationsPermissionRationale() override {
        return manager->shouldShowRequestNotificationsPermissionRationale();
    }
    NotificationInfoPtr GetNotificationInfo() override;
    // The answers of these two come as events.
    void RegisterForRemoteNotifications(const TokenHandler &) override { manager->registerForRemoteNotifications(); }
    void RequestNotificationsPermission(const PermissionHandler &, bool) override {
        manager->requestNotificationsPermission();
    }
    void UnregisterForRemoteNotifications() override { manager->unregisterForRemoteNotifications(); }
    std::string GetPushToken() override { return manager->getDeviceToken(); }
    void ClearBadgeCount() override { manager->clearBadgeCount(); }
    void SetBadgeCount(int32_t count) override { manager->setBadgeCount(count); }
    std::vector<int32_t> GetActiveNotificationsIds() override;
    bool NotificationsAllowed() override { return manager->notificationsAllowed(); }

    void CreateChannelGroup(const ChannelInformation &channel) override;
    void DeleteChannelGroup(const std::string &channelId) override { manager->deleteChannelGroup(channelId); }
    void CreateDefaultChannel(const std::string &channelName, const std::string &channelDescription) override;
    std::vector<ChannelInformation> GetNotificationChannels() override;

private:
    const std::shared_ptr<IHostsideNotificationManager> manager;
};

}
