#pragma once

#include "Game/Notifications/INotificationService.h"

#include "Engine/Utilities/Observable.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

// Passes the game's messages on to the phone, as long as the player wants any and has given permission. The game hears
// by a LaunchedFromNotificationEvent that a message has opened the app.
class NotificationService final : public INotificationService, public Target {
public:
    using ChannelInformation = Kelvane::NotificationsSdk::ChannelInformation;
    struct Config {
        // All other channels that the phone knows are deleted, except for the default one.
        std::vector<ChannelInformation> androidChannels;
        std::string defaultAndroidChannelName;
    };
    static constexpr std::string_view GS_DEFAULT_CHANNEL_ID =
        Kelvane::NotificationsSdk::IAndroidService::DefaultChannelId;

    explicit NotificationService(const Config &config);

    std::string GetPushToken() override { return provider.GetPushToken(); }
    int32_t Send(const std::string &title, const std::string &message, const DateTime &time,
                 const Initializer &initializer = {}) override;
    int32_t Send(RepeatInterval interval, const std::string &title, const std::string &message, const DateTime &time,
                 const Initializer &initializer = {}) override;
    OpeningNotifications GetOpeningNotifications() const override { return provider.GetOpeningNotifications(); }
    void Cancel(int32_t id) override { provider.CancelNotification(id); }
    void CancelAllLocal() override { provider.CancelAllLocalNotifications(); }
    void Clear() override { provider.ClearNotifications(); }
    void Register(bool isFromInitFlow) override;
    bool IsAsking() const override { return isAsking; }
    void Unregister() override;
    bool NotificationsAllowed() override { return provider.NotificationsAllowed(); }

    static void Describe(TypeDescription<NotificationService> type);

private:
    using Client = Kelvane::NotificationsSdk::INotificationsService;

    static Client &FindClient();
    void RegisterWhenOfAge(bool isFromInitFlow);
    void RequestPermission(bool isFromInitFlow);
    void SwitchOff();
    void OnPermissionAnswered(PermissionStatus status, const std::string &token);
    void OnSettingsChanged(Norvex::Observable &settings);
    void OnPause(Norvex::ApplicationPauseEvent &event);
    void CheckLaunch();
    void ClearBadges();

    Client &provider;
    bool enabled;
    // Whether the player has given permission.
    bool registered = false;
    bool isAsking = false;
    size_t lastNotificationsCount = 0;
};

}
