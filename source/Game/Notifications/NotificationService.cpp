/*
 * Sends notifications through the client, asks for the permission to do so, and reports messages
 * that have opened the app. Register leads through the age gate to RequestPermission, and the
 * answer reaches OnPermissionAnswered through OnRegistered, which then begins to watch for
 * launches. The game's setting steers all this: OnSettingsChanged registers when it is switched
 * on, and cancels and unregisters when it is switched off. Two flags must be kept apart: enabled
 * mirrors the setting, while registered says that the phone has granted the permission.
 */
#include "Game/Notifications/NotificationService.h"

#include "Game/Accounts/Age/AgeGateService.h"
#include "Game/Notifications/INotificationSettings.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::NotificationsSdk::NotificationWrapper;

// Unregister passes an empty token here to replace the one that was set before.
static void SetDeviceToken(const std::string &token) { Services::Client()->SetIdentifier("deviceToken", token); }

NotificationService::Client &NotificationService::FindClient() {
    // The service needs members of the concrete client that the interface lacks, so another
    // implementation of the interface won't do; Require deals with the null that the cast then
    // gives.
    auto *const client = dynamic_cast<Client *>(&*ServiceRef<Kelvane::NotificationsSdk::IClientNotificationService>());
    return Require(client, "the notifications client");
}

NotificationService::NotificationService(const Config &config)
    : provider(FindClient()), enabled(ServiceRef<INotificationSettings>()->Enabled()) {
    ServiceRef<INotificationSettings>()->AddListener(Delegate(this, &NotificationService::OnSettingsChanged));
    // The channels exist only on Android, so the pointer is null elsewhere. They are set up in the
    // constructor, ahead of the first Send.
    if (auto *channels = provider.AndroidService())
        channels->SetupChannels(config.defaultAndroidChannelName, config.androidChannels);
    ClearBadges();
    OnRegistered.Add(Delegate(this, &NotificationService::OnPermissionAnswered));
}

void NotificationService::ClearBadges() {
    if (!Platform::IsEditor)
        provider.ClearBadgeCount();
}

// --- Sending ---

int32_t NotificationService::Send(const std::string &title, const std::string &message, const DateTime &time,
                                  const Initializer &initializer) {
    // While notifications are off, the client isn't called, and the caller gets NotScheduled in
    // place of an id.
    return enabled ? provider.Send(title, message, time, initializer) : Client::NotScheduled;
}

int32_t NotificationService::Send(RepeatInterval interval, const std::string &title, const std::string &message,
                                  const DateTime &time, const Initializer &initializer) {
    return enabled ? provider.Send(interval, title, message, time, initializer) : Client::NotScheduled;
}

// --- Permission ---

void NotificationService::Register(bool isFromInitFlow) {
    // The age must be settled before the phone's question appears, so the rest waits for the age
    // gate's check.
    AgeGateService::Service()->ShowAgeGateCheck()->Then(
        Action(this, [this, isFromInitFlow] { RegisterWhenOfAge(isFromInitFlow); }), true);
}

void NotificationService::RegisterWhenOfAge(bool isFromInitFlow) {
    // Without an active age gate there is no selection to wait for. Otherwise, the request follows
    // when the player has made it.
    if (!AgeGateService::Service()->Active())
        return RequestPermission(isFromInitFlow);
    Kelvane::ComplianceSdk::ComplianceService::Service()->OnAgeGateSelected.Add(
        {this,
         [this, isFromInitFlow](const Kelvane::ComplianceSdk::StatePtr &) { RequestPermission(isFromInitFlow); }});
}

void NotificationService::RequestPermission(bool isFromInitFlow) {
    // The age is tested here, at the last moment, because the selection may have only just
    // revealed it. A permission already granted isn't requested again.
    if (registered || AgeGateService::Service()->UnderAge())
        return;
    // This must be set before the request: if the answer came during the call, setting it
    // afterwards would leave it on. RegisterNotificationsTrigger holds back the next popup by it.
    isAsking = true;
    provider.RequestNotificationsPermission({this,
                                             [this](PermissionStatus status, const std::string &token) {
                                                 isAsking = false;
                                                 // SwitchOff leads to OnSettingsChanged, which
                                                 // cancels the local notifications. Its call of
                                                 // Unregister does nothing, as registered is still
                                                 // false at this point.
                                                 if (status == PermissionStatus::Denied ||
                                                     status == PermissionStatus::BlockedForApp)
                                                     SwitchOff();
                                                 RaiseRegistered(status, token);
                                             }},
                                            !isFromInitFlow);
}

// Turns notifications off in the game's settings, after the player has refused the permission. He isn't asked at
// further starts, but whenever he turns them on again.
void NotificationService::SwitchOff() {
    const ServiceRef<INotificationSettings> settings;
    // OnSettingsChanged compares the setting with its own copy, so the value must change before
    // the listeners hear of it.
    settings->SetEnabled(false);
    settings->NotifyListeners();
}

void NotificationService::OnPermissionAnswered(PermissionStatus status, const std::string &token) {
    // Any answer other than Allowed counts as not registered, yet the token is handed on in each
    // case.
    registered = status == PermissionStatus::Allowed;
    SetDeviceToken(token);
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized,
                                         {this, [this] {
                                              Services::Event()->AddEventHandler<ApplicationPauseEvent>(
                                                  this, &NotificationService::OnPause);
                                              // Covers the start of the app itself. OnPause takes
                                              // care of later returns from the background.
                                              CheckLaunch();
                                          }});
}

void NotificationService::Unregister() {
    // Clears the flag and tests its old value in one step, so a repeated call, or one without a
    // permission, has no effect on the client or the token.
    if (!std::exchange(registered, false))
        return;
    provider.UnregisterForRemoteNotifications();
    SetDeviceToken("");
}

void NotificationService::OnSettingsChanged(Observable &) {
    const bool isEnabled = ServiceRef<INotificationSettings>()->Enabled();
    // Listeners are also told when nothing has changed. The copy is updated, and if the old value
    // equals the new one, there is nothing to do.
    if (std::exchange(enabled, isEnabled) == isEnabled)
        return;
    if (isEnabled)
        return Register(false);
    // Local notifications are cancelled even if the permission was never granted, since Unregister
    // may return early.
    CancelAllLocal();
    Unregister();
}

// --- Messages that have opened the app ---

void NotificationService::OnPause(ApplicationPauseEvent &event) {
    if (!event.paused)
        CheckLaunch();
}

void NotificationService::CheckLaunch() {
    Services::Async()->AtEndOfFrame({this, [this] {
                                         LaunchedFromNotificationEvent event;
                                         event.openingNotifications = GetOpeningNotifications();
                                         const size_t count = event.openingNotifications.size();
                                         // The event goes out only when the count differs from the
                                         // last one. After a count of 1, another return with 1 is
                                         // silent, but a return with 0 is dispatched with an empty
                                         // list.
                                         if (std::exchange(lastNotificationsCount, count) != count)
                                             Services::Event()->Dispatch(event);
                                         // The badges are cleared on each check, whether or not
                                         // the event was dispatched.
                                         ClearBadges();
                                     }});
}

void NotificationService::Describe(TypeDescription<NotificationService> type) {
    // The mark tells the container to fill the constructor's parameter with the configuration
    // object that the installer has set.
    type.Interface<INotificationService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(NotificationService, "Tarrowby.NotificationService")

}
