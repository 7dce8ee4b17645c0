/*
 * Passes notifications and channels on to a manager object on the host side, and turns its answers
 * back into C++ types. The constructor creates and opens the manager and then brings the channels
 * in line with the configuration; the other methods need that open manager. Channels and lists
 * travel as JSON text, while a notification is a struct in which some fields hold serialized text.
 */
#include "NotificationsSdk/AndroidNotificationService.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Json.h"
#include "Hostside/Device/AppIdentifier.h"
#include "NotificationsSdk/NotificationsScheduler.h"

namespace Kelvane::NotificationsSdk {

using CommonSdk::FromJson;
using CommonSdk::ToJson;

DESCRIBED_ENUM(NotificationsPermissionStatus, "Kelvane.NotificationsSdk.NotificationsPermissionStatus",
               {"NotDetermined", NotificationsPermissionStatus::NotDetermined},
               {"Denied", NotificationsPermissionStatus::Denied}, {"Allowed", NotificationsPermissionStatus::Allowed},
               {"BlockedForApp", NotificationsPermissionStatus::BlockedForApp})
DESCRIBED_ENUM(RepeatInterval, "Kelvane.NotificationsSdk.RepeatInterval", {"Month", RepeatInterval::Month},
               {"Day", RepeatInterval::Day}, {"Hour", RepeatInterval::Hour}, {"Minute", RepeatInterval::Minute},
               {"Second", RepeatInterval::Second}, {"Week", RepeatInterval::Week})

void ChannelInformation::Describe(TypeDescription<ChannelInformation> type) {
    // These strings are the keys in the JSON that is exchanged with the manager, so they have to
    // match the ones it uses.
    type.Field<&ChannelInformation::channelId>("channelId")
        .Field<&ChannelInformation::channelName>("channelName")
        .Field<&ChannelInformation::channelDescription>("channelDescription")
        .Field<&ChannelInformation::channelGroupId>("channelGroupId")
        .Field<&ChannelInformation::channelGroupName>("channelGroupName");
}

// The manager returns its channels as an object with a "channels" list, not as a bare array, so
// parsing needs this wrapper.
struct ChannelArray {
    static void Describe(TypeDescription<ChannelArray> type) { type.Field<&ChannelArray::channels>("channels"); }

    std::vector<ChannelInformation> channels;
};

// Makes the present channels match the given ones. With a and b configured and a and c present, a
// and b are set and c is deleted. An empty list removes all reported channels but the default one,
// which needs its own check because it isn't in the list.
void IAndroidService::SetupChannels(const std::string &defaultChannelName,
                                    const std::vector<ChannelInformation> &channels) {
    CreateDefaultChannel(defaultChannelName.empty() ? std::string(DefaultChannelId) : defaultChannelName, {});
    for (const ChannelInformation &channel : channels)
        CreateChannelGroup(channel);
    for (const ChannelInformation &present : GetNotificationChannels())
        if (present.channelId != DefaultChannelId &&
            std::ranges::count(channels, present.channelId, &ChannelInformation::channelId) == 0)
            DeleteChannelGroup(present.channelId);
}

AndroidNotificationService::AndroidNotificationService(const PluginCore::PluginContext &context, int64_t callbackId,
                                                       const std::optional<FirebaseOptions> &options,
                                                       const NotificationsConfig *config)
    : manager(Require(Type::Find(IHostsideNotificationManager::ClassName), IHostsideNotificationManager::ClassName)
                  .Create<IHostsideNotificationManager>()) {
    // Has to come before SetupChannels, which already calls the manager. Without a configuration,
    // the setup still runs: the default channel is then named after its id, and other channels
    // from earlier are deleted.
    manager->open(context.Context(), callbackId, options);
    if (config)
        SetupChannels(config->DefaultAndroidChannelName, config->AndroidChannels);
    else
        SetupChannels({}, {});
}

// --- Notifications ---

static IHostsideNotificationManager::Notification ToNative(const NotificationWrapper &notification) {
    // The time is sent as a delay from now, not as a date, so a notification due in 90 seconds
    // gets 90000. The result should be passed on at once, as the delay becomes outdated.
    return {.millisecondsUntil = DateTimeHelper::MsUntil(notification.NotifTime),
            .title = notification.Title,
            .message = notification.Message,
            .channelId = notification.ChannelId,
            .userInfo = Json::Stringify(notification.UserInfo),
            .packageIdentifier = AppIdentifier::Current,
            .extraParams = notification.SerializeExtraParams(),
            .customization = notification.CustomizationParams.Serialize()};
}

int32_t AndroidNotificationService::SendNotification(const NotificationWrapper &notification) {
    return manager->setNotification(ToNative(notification));
}

int32_t AndroidNotificationService::SendRepeatingNotification(const NotificationWrapper &notification,
                                                              RepeatInterval interval) {
    // The interval is in seconds, 60 for Minute, while the delay in the notification is in
    // milliseconds.
    return manager->setRepeatingNotification(ToNative(notification), SecondsOf(interval));
}

NotificationInfoPtr AndroidNotificationService::GetNotificationInfo() {
    // Null means either that the manager has no notification to report or that its text couldn't
    // be parsed; the second case is logged.
    const std::string json = manager->getNotification();
    if (json.empty())
        return nullptr;
    try {
        return std::make_shared<NotificationInfo>(json);
    } catch (const Error &error) {
        CommonSdk::LoggerManager::GetLogger<AndroidNotificationService>().Error(
            "The notification information couldn't be parsed:" + error.Message());
        return nullptr;
    }
}

std::vector<int32_t> AndroidNotificationService::GetActiveNotificationsIds() {
    return FromJson<std::vector<int32_t>>(manager->getActiveNotificationsIds());
}

// --- Channels ---

void AndroidNotificationService::CreateChannelGroup(const ChannelInformation &channel) {
    manager->setChannelGroup(ToJson(channel));
}

void AndroidNotificationService::CreateDefaultChannel(const std::string &channelName,
                                                      const std::string &channelDescription) {
    // Sets just the name and the description. The id and the group stay empty, unlike for the
    // channels from the configuration.
    manager->setDefaultChannelGroup(
        ToJson(ChannelInformation{.channelName = channelName, .channelDescription = channelDescription}));
}

std::vector<ChannelInformation> AndroidNotificationService::GetNotificationChannels() {
    // SetupChannels deletes on the basis of this list, so a channel that the manager doesn't
    // report is left alone.
    return FromJson<ChannelArray>(manager->getNotificationChannels()).channels;
}

}
