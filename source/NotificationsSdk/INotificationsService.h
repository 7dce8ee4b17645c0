#pragma once

#include "Foundation/Signal.h"
#include "NotificationsSdk/NotificationInfo.h"
#include "NotificationsSdk/NotificationWrapper.h"

// Sends, schedules and cancels notifications. Main thread only.
namespace Kelvane::NotificationsSdk {

enum class NotificationsPermissionStatus : int32_t { NotDetermined, Denied, Allowed, BlockedForApp };
enum class RepeatInterval : int32_t { Month, Day, Hour, Minute, Second, Week };

// A kind of notifications that the player can switch off in the phone's settings.
struct ChannelInformation {
    static void Describe(TypeDescription<ChannelInformation> type);

    std::string channelId;
    std::string channelName;
    std::string channelDescription;
    std::string channelGroupId;
    std::string channelGroupName;
};

// The token is empty if there is none.
using PermissionHandler = Delegate<void(NotificationsPermissionStatus status, const std::string &token)>;
using TokenHandler = Delegate<void(const std::string &token)>;

class ICoreNotificationService {
public:
    // The id of a notification that was not scheduled.
    static constexpr int32_t NotScheduled = -1;

    virtual ~ICoreNotificationService() = default;
    // These two return the notification's id.
    virtual int32_t SendNotification(const NotificationWrapper &notification) = 0;
    virtual int32_t SendRepeatingNotification(const NotificationWrapper &notification, RepeatInterval interval) = 0;
    virtual void CancelNotification(int32_t id) = 0;
    // Removes the notifications that are shown now.
    virtual void ClearNotifications() = 0;
    // Cancels the notifications that are still to come.
    virtual void CancelAllLocalNotifications() = 0;
    // True if the player has refused, and may be asked once more after an explanation.
    virtual bool ShouldShowRequestNotificationsPermissionRationale() = 0;
    virtual void RegisterForRemoteNotifications(const TokenHandler &registeredCallback) = 0;
    virtual void RequestNotificationsPermission(const PermissionHandler &onRequestFinalized, bool showRationale) = 0;
    virtual void UnregisterForRemoteNotifications() = 0;
    // The token by which servers reach this device; may be empty.
    virtual std::string GetPushToken() = 0;
    virtual void ClearBadgeCount() = 0;
    virtual void SetBadgeCount(int32_t count) = 0;
    virtual std::vector<int32_t> GetActiveNotificationsIds() = 0;
    virtual bool NotificationsAllowed() = 0;
};

class IClientNotificationService : public ICoreNotificationService {
public:
    // Changes the notification before it is sent.
    using Initializer = Delegate<void(NotificationWrapper &notification)>;

    // The notifications that have opened the app in this run, oldest first.
    virtual const std::vector<NotificationInfoPtr> &GetOpeningNotifications() const = 0;
    virtual int32_t Send(const std::string &title, const std::string &message, const DateTime &time,
                         const Initializer &initializer = {}) = 0;
    virtual int32_t Send(RepeatInterval interval, const std::string &title, const std::string &message,
                         const DateTime &time, const Initializer &initializer = {}) = 0;
    virtual bool IsEnabled() = 0;
    virtual void Enable() = 0;
    virtual void Disable() = 0;
};

// Calls handlers for notifications that are opened while the app runs.
class IAndroidNotificationService {
public:
    using Handler = Delegate<void(const NotificationInfo &info)>;

    virtual ~IAndroidNotificationService() = default;
    virtual void SubscribeToAndroidNotifications(const Handler &callback) = 0;
    // Removes all handlers.
    virtual void UnsubscribeFromAndroidNotifications() = 0;
};

class IAndroidService {
public:
    virtual ~IAndroidService() = default;
    virtual void CreateChannelGroup(const ChannelInformation &channel) = 0;
    virtual void DeleteChannelGroup(const std::string &channelId) = 0;
    virtual void CreateDefaultChannel(const std::string &channelName, const std::string &channelDescription) = 0;
    // Empty if the device reports no channels.
    virtual std::vector<ChannelInformation> GetNotificationChannels() = 0;

    static constexpr std::string_view DefaultChannelId = "default-channel";
    // Makes the default channel and the given ones, and deletes all others.
    void SetupChannels(const std::string &defaultChannelName, const std::vector<ChannelInformation> &channels);
};

// Shows and schedules notifications on the device. The game uses it through INotificationsService.
class INotificationService : public ICoreNotificationService {
public:
    // The notification that has opened the app, or null.
    virtual NotificationInfoPtr GetNotificationInfo() = 0;
};

// What the game uses to send notifications and to learn which ones were opened.
class INotificationsService : public IClientNotificationService, public IAndroidNotificationService {
public:
    // Null except on Android.
    virtual IAndroidService *AndroidService() const = 0;
    virtual NotificationsPermissionStatus GetNotificationsPermissionStatus() = 0;
};

class IAnalyticsTracker {
public:
    virtual ~IAnalyticsTracker() = default;
    virtual void TrackOpeningNotification(const NotificationInfo &info) = 0;
};

}
