#pragma once

#include "NotificationsSdk/INotificationsService.h"

namespace Kelvane::NotificationsSdk {

struct NotificationsConfig {
    // The client changes the times of these notifications when it queues them.
    using NotificationList = std::vector<std::shared_ptr<NotificationWrapper>>;

    std::vector<ChannelInformation> AndroidChannels;
    // If it is empty, the name is "default-channel".
    std::string DefaultAndroidChannelName;
    // Queued whenever the app goes to the background, and cancelled when it comes back.
    NotificationList LocalNotifications;
    // Times of day. Notifications that would come earlier or later wait for the next start time.
    TimeSpan QueueStartTime = TimeSpan::FromHours(7);
    TimeSpan QueueEndTime = TimeSpan::FromHours(20);
    bool AutoRequestNotificationsPermission = false;
    // Clears the badge when the app goes to the background, unless the phone still shows one of its notifications.
    bool AutoClearBadgeCount = false;
    bool AllowEnableDisableInRuntime = false;
};

class NotificationsConfigBuilder {
public:
    static NotificationsConfigBuilder Create() { return {}; }

    NotificationsConfigBuilder &AndroidChannels(std::vector<ChannelInformation> channels) {
        return With(config->AndroidChannels, std::move(channels));
    }
    NotificationsConfigBuilder &DefaultAndroidChannel(std::string channelName) {
        return With(config->DefaultAndroidChannelName, std::move(channelName));
    }
    NotificationsConfigBuilder &LocalNotifications(NotificationsConfig::NotificationList notifications) {
        return With(config->LocalNotifications, std::move(notifications));
    }
    // Takes a text "hh:mm:ss". Throws a FormatError for any other.
    NotificationsConfigBuilder &QueueStartTime(std::string_view time) { return QueueStartTime(TimeSpan::Parse(time)); }
    NotificationsConfigBuilder &QueueStartTime(TimeSpan time) { return With(config->QueueStartTime, time); }
    NotificationsConfigBuilder &QueueEndTime(std::string_view time) { return QueueEndTime(TimeSpan::Parse(time)); }
    NotificationsConfigBuilder &QueueEndTime(TimeSpan time) { return With(config->QueueEndTime, time); }
    NotificationsConfigBuilder &AutoRequestNotificationsPermission(bool enable) {
        return With(config->AutoRequestNotificationsPermission, enable);
    }
    NotificationsConfigBuilder &AutoClearBadgeCount(bool enable) { return With(config->AutoClearBadgeCount, enable); }
    NotificationsConfigBuilder &AllowEnableDisableInRuntime(bool enable) {
        return With(config->AllowEnableDisableInRuntime, enable);
    }

    // Returns the same object every time.
    std::shared_ptr<NotificationsConfig> Build() const { return config; }

private:
    template <typename T>
    NotificationsConfigBuilder &With(T &member, T value) {
        member = std::move(value);
        return *this;
    }

    std::shared_ptr<NotificationsConfig> config = std::make_shared<NotificationsConfig>();
};

}
