/*
 * Joins the platform's notification service to the game: it guards sending, keeps the permission
 * status in the preferences and passes the push token to the game server. The constructor picks
 * the service first, because the permission, token and scheduling calls go through it. Permission
 * answers come back either through a handler or as a plug-in event, and both end in the same
 * finalizing step. Start and resume look for a notification that opened the app, while a pause may
 * clear the badge.
 */
#include "NotificationsSdk/Notifications.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"
#include "NotificationsSdk/HostsideNotificationService.h"
#include "NotificationsSdk/NotificationsInjector.h"

namespace Kelvane::NotificationsSdk {

using Status = NotificationsPermissionStatus;

// The logger is looked up once, on first use, and the reference is kept.
static CommonSdk::Logger &Log() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger<Notifications>();
    return log;
}

// The component belongs to its scene object, which survives scene changes. It therefore lasts
// until that object is destroyed.
template <typename T>
static T *MakeLasting(std::string_view name) {
    SceneObject *host = SceneObject::New(name);
    host->SurviveSceneLoads();
    return host->AddComponent<T>();
}

Notifications::Notifications(int32_t appId, const std::optional<FirebaseOptions> &options,
                             std::shared_ptr<const NotificationsConfig> config,
                             std::shared_ptr<IAnalyticsTracker> givenTracker)
    : tracker(givenTracker ? std::move(givenTracker) : std::make_shared<Av1AnalyticsTracker>(appId)),
      pluginContext(this, "GsNotifications"), autoClearBadgeCount(config && config->AutoClearBadgeCount),
      allowEnableDisableInRuntime(config && config->AllowEnableDisableInRuntime) {
    // The service must exist before the permission is read or requested below. The configuration
    // is moved into the scheduler at the end, so it must not be used after that.
    CreateService(options, config.get());
    if (config && config->AutoRequestNotificationsPermission &&
        GetNotificationsPermissionStatus() == Status::NotDetermined)
        RequestNotificationsPermission({}, false);
    lifecycle = MakeLasting<AppLifecycle>("Notifications - LifeCycle");
    lifecycle->ApplicationStarted.Add(Delegate(this, &Notifications::HandleOpeningNotifications));
    lifecycle->ApplicationPaused.Add(Delegate(this, &Notifications::HandlePauseStatus));
    scheduler.emplace(*this, *lifecycle, std::move(config));
}

// The life cycle's object survives scene loads, so it has to be destroyed here or it would outlast
// this object.
Notifications::~Notifications() {
    EndLife();
    if (lifecycle)
        Destroy(lifecycle->Host());
}

void Notifications::CreateService(const std::optional<FirebaseOptions> &options, const NotificationsConfig *config) {
    if (Platform::IsEditor) {
        // The deleter does nothing because the scene object owns the component. The shared pointer
        // must not delete it as well.
        service = std::shared_ptr<INotificationService>(
            MakeLasting<HostsideNotificationService>("hostsideNotificationService"), [](INotificationService *) {});
    } else if (Platform::IsAndroid) {
        // The callback is registered first because the service's constructor needs its id.
        const int64_t callback =
            pluginContext.RegisterCallback<NotificationContainer>(Delegate(this, &Notifications::NotificationCallback));
        const auto android = std::make_shared<AndroidNotificationService>(pluginContext, callback, options, config);
        // This plain pointer stays valid only as long as service holds the object.
        androidService = android.get();
        service = android;
        // The permission is there but the token is not, so the request is repeated to obtain one.
        // The service must be assigned by now, since the status check uses it.
        if (GetNotificationsPermissionStatus() == Status::Allowed && service->GetPushToken().empty())
            service->RequestNotificationsPermission({}, false);
    } else {
        throw InvalidOperationError(Format("Platform {0} not supported!", Platform::IsWeb ? "Web" : "IOS"));
    }
}

// --- The permission ---

void Notifications::StorePermissionStatus(Status status) {
    Preferences::Current().SetInt(PermissionStatusKey, int32_t(status));
}

// Only NotDetermined is taken from the preferences. For any other stored value the device is asked
// again, so a change in its settings shows: with Allowed stored, but notifications off and no
// rationale to show, the result is BlockedForApp.
Status Notifications::GetNotificationsPermissionStatus() {
    if (Preferences::Current().GetInt(PermissionStatusKey) == int32_t(Status::NotDetermined))
        return Status::NotDetermined;
    if (service->NotificationsAllowed())
        return Status::Allowed;
    return service->ShouldShowRequestNotificationsPermissionRationale() ? Status::Denied : Status::BlockedForApp;
}

void Notifications::RequestNotificationsPermission(const PermissionHandler &onRequestFinalized, bool) {
    // The status is stored first, because GetNotificationsPermissionStatus reads it back for the
    // handler. The handler may be empty, as in the constructor's call.
    const PermissionHandler finalize{this, [this, onRequestFinalized](Status status, const std::string &token) {
                                         StorePermissionStatus(status);
                                         SetTokenIdentifier(token);
                                         onRequestFinalized(GetNotificationsPermissionStatus(), token);
                                     }};
    // A token at hand means that nothing needs to be asked, so the handler is called before this
    // method returns.
    if (const std::string token = GetPushToken(); !token.empty())
        return finalize(Status::Allowed, token);
    // The Android service ignores the handler it is given and answers with an event, so the
    // handler is kept for OnPermissionRequestFinalized. There is room for one, and a later request
    // replaces it.
    pendingResult = finalize;
    service->RequestNotificationsPermission(finalize, false);
}

void Notifications::OnEventReceived(const PluginCore::PluginEvent &event) {
    if (event.Event == IHostsideNotificationManager::PermissionRequestFinalized)
        OnPermissionRequestFinalized(CommonSdk::FromJson<NotificationsPermissionRequestResult>(event.Data).Status);
    else if (event.Event == IHostsideNotificationManager::RegisterError)
        Log().Warn(event.Message);
}

void Notifications::OnPermissionRequestFinalized(Status status) {
    // A refusal without a rationale becomes BlockedForApp, unless the stored status is still
    // NotDetermined, which is then kept. With 0 stored, an answer of 1 stays 0; with 1 stored, it
    // becomes 3. The old status must be read before the new one is stored.
    if (status == Status::Denied && !service->ShouldShowRequestNotificationsPermissionRationale())
        status =
            GetNotificationsPermissionStatus() == Status::NotDetermined ? Status::NotDetermined : Status::BlockedForApp;
    StorePermissionStatus(status);
    // The token is read after storing, since IsEnabled may depend on the stored status.
    const std::string token = GetPushToken();
    // The handler is taken out before it is called, so it can start a new request without having
    // that one wiped.
    std::exchange(pendingResult, {})(status, token);
}

// Without the runtime switch this is always true. With it, both the player's choice and the
// permission count, and a choice that was never stored counts as enabled.
bool Notifications::IsEnabled() {
    return !allowEnableDisableInRuntime || (Preferences::Current().GetInt(EnabledKey, enabledValue) == enabledValue &&
                                            GetNotificationsPermissionStatus() == Status::Allowed);
}

void Notifications::Enable() {
    if (!allowEnableDisableInRuntime)
        return;
    // The choice is stored first because GetPushToken goes through IsEnabled and would return an
    // empty token otherwise.
    Preferences::Current().SetInt(EnabledKey, enabledValue);
    if (const std::string token = GetPushToken(); !token.empty())
        SetTokenIdentifier(token);
}

void Notifications::Disable() {
    if (!allowEnableDisableInRuntime)
        return;
    Preferences::Current().SetInt(EnabledKey, disabledValue);
    CancelAllLocalNotifications();
    // An empty identifier replaces the token on the server's side. Enable sends the token again.
    SetTokenIdentifier("");
}

// --- The token ---

std::string Notifications::GetPushToken() {
    return IsEnabled() && NotificationsAllowed() ? service->GetPushToken() : "";
}

void Notifications::SetTokenIdentifier(const std::string &token) {
    // Without a client the token is dropped here, and nothing is kept for a later try.
    if (const auto client = gs::GS::GetAPI())
        client->SetIdentifier("deviceToken", token);
}

// Registering goes through the permission request, so a refusal also reaches the callback, with
// whatever token there is, possibly an empty one.
void Notifications::RegisterForRemoteNotifications(const TokenHandler &registeredCallback) {
    RequestNotificationsPermission(
        [registeredCallback](Status, const std::string &token) { registeredCallback(token); }, false);
}

void Notifications::UnregisterForRemoteNotifications() {
    SetTokenIdentifier("");
    service->UnregisterForRemoteNotifications();
}

// --- Sending ---

bool Notifications::CanScheduleNotification(const NotificationWrapper &notification) {
    // The time must be strictly later than now; a notification for this very moment is refused.
    if (notification.NotifTime > DateTime::Now())
        return true;
    Log().Warn("Cannot schedule notification with past date. Title: " + notification.Title +
               " - Message: " + notification.Message);
    return false;
}

int32_t Notifications::SendNotification(const NotificationWrapper &notification) {
    // IsEnabled is checked first, so a disabled service returns NotScheduled without the warning
    // about the date.
    return IsEnabled() && CanScheduleNotification(notification) ? service->SendNotification(notification)
                                                                : NotScheduled;
}

int32_t Notifications::SendRepeatingNotification(const NotificationWrapper &notification, RepeatInterval interval) {
    return IsEnabled() && CanScheduleNotification(notification)
               ? service->SendRepeatingNotification(notification, interval)
               : NotScheduled;
}

static NotificationWrapper MakeNotification(const std::string &title, const std::string &message, const DateTime &time,
                                            const Notifications::Initializer &initializer) {
    NotificationWrapper notification(title, message, time, NotificationWrapper::NoBadge);
    // The initializer runs before the date is checked, so it may still move a past time into the
    // future.
    initializer(notification);
    return notification;
}

int32_t Notifications::Send(const std::string &title, const std::string &message, const DateTime &time,
                            const Initializer &initializer) {
    return SendNotification(MakeNotification(title, message, time, initializer));
}

int32_t Notifications::Send(RepeatInterval interval, const std::string &title, const std::string &message,
                            const DateTime &time, const Initializer &initializer) {
    return SendRepeatingNotification(MakeNotification(title, message, time, initializer), interval);
}

// --- Notifications that open the app ---

void Notifications::HandlePauseStatus(bool isPaused) {
    if (isPaused)
        AutoClearBadgeCount();
    else
        HandleOpeningNotifications();
}

void Notifications::HandleOpeningNotifications() {
    const NotificationInfoPtr info = service->GetNotificationInfo();
    if (!info)
        return;
    // The notification is listed before it is tracked, so the tracker already finds it among the
    // opening notifications.
    openingNotifications.push_back(info);
    tracker->TrackOpeningNotification(*info);
}

void Notifications::AutoClearBadgeCount() {
    // The badge is cleared only when no notification is showing; a single active id keeps it.
    if (autoClearBadgeCount && service->GetActiveNotificationsIds().empty())
        service->ClearBadgeCount();
}

void Notifications::NotificationCallback(const NotificationContainer &message) {
    // Without handlers the message is not even parsed.
    if (OnAndroidNotificationReceived.empty())
        return;
    try {
        const NotificationInfo info(message);
        // The loop runs over a copy, so a handler may subscribe or unsubscribe without
        // invalidating the iteration. Malformed data or a throwing handler ends the round and is
        // logged, which keeps the exception from reaching the plug-in's caller.
        for (const Handler &handler : std::vector(OnAndroidNotificationReceived))
            handler(info);
    } catch (const std::exception &) {
        Log().Error(std::current_exception(), "");
    }
}

void PostNotificationPermissionResult::Describe(TypeDescription<PostNotificationPermissionResult> type) {
    type.Base<PluginMessage>().Field<&PostNotificationPermissionResult::result>("result");
}
// The field's name must match the key in the event's data, {"Status": n}, where n is the number of
// a NotificationsPermissionStatus: 2 means Allowed.
void Notifications::NotificationsPermissionRequestResult::Describe(
    TypeDescription<NotificationsPermissionRequestResult> type) {
    type.Base<PluginMessage>().Field<&NotificationsPermissionRequestResult::Status>("Status");
}

}
