#include "NotificationsSdk/NotificationsInjector.h"

#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"
#include "Hostside/Web/ServerRoot.h"

namespace Kelvane::NotificationsSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.NotificationsSdk";
    static constexpr std::string_view Version = "1.31.2";
    // Milliseconds since the Unix epoch.
    static constexpr int64_t BuildTime = 1788547145256;
};
static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> notificationsBuildInfo;

// --- Push tracking ---

using EventCd = Av1AnalyticsTracker::EventCd;
DESCRIBED_ENUM(EventCd, "Kelvane.NotificationsSdk.EventCd", {"OPEN_PUSH", EventCd::OPEN_PUSH},
               {"SEND_PUSH", EventCd::SEND_PUSH})

static std::optional<std::string> PushIdOf(const NotificationInfo &info) {
    if (const auto *apple = dynamic_cast<const ApplePushServiceNotificationInfo *>(&info))
        return apple->PushId.empty() ? std::nullopt : std::optional(apple->PushId);
    const Value *id = info.UserInfo ? info.UserInfo.Find("pushid") : nullptr;
    if (!id)
        return "<unknown>";
    return id->IsText() ? std::optional(std::string(id->AsText())) : std::nullopt;
}

Uri Av1AnalyticsTracker::GenerateGet(const NotificationInfo &info) const {
    const std::string device = CommonSdk::CommonInjector::Create()->PlatformIdentifiersFactory()->DeviceId().id;
    UriBuilder address(ServerRoot::Address() + "/save_pushes.php");
    CommonSdk::AddQueryParam(address, "pushid", PushIdOf(info));
    CommonSdk::AddQueryParam(address, "appid", ToText(appId));
    CommonSdk::AddQueryParam(address, "event_cd", NameOf(EventCd::OPEN_PUSH));
    CommonSdk::AddQueryParam(address, "uid", device.empty() ? std::nullopt : std::optional(device));
    return address.Uri();
}

void Av1AnalyticsTracker::TrackOpeningNotification(const NotificationInfo &info) {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger<INotificationsService>();
    const auto request = CommonSdk::HttpRequestBuilder<>::Get(GenerateGet(info)).Build();
    CommonSdk::CommonInjector::Create()
        ->HttpService()
        ->Request(request)
        ->Then([](const CommonSdk::HttpResponsePtr<> &response) {
            if (response->StatusCode() != 200)
                log.Warn("Server Response code was: {0}", response->StatusCode());
        })
        ->Catch([](const std::exception_ptr &error) {
            log.Warn("Exception caught while tracking push notification: " + Foundation::Describe(error));
        });
}

// --- Making the client ---

NotificationsInjector::NotificationsInjector(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config) {
    AnalyticsTracker = [appId] { return std::make_shared<Av1AnalyticsTracker>(appId); };
    service = [this, appId, config] {
        return std::make_shared<NotificationsService>(appId, AnalyticsTracker.Value(), config, std::nullopt);
    };
}

std::shared_ptr<CommonSdk::IServiceInjector<INotificationsService>>
NotificationsInjector::Create(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config,
                              const CommonSdk::ScopePtr &scope) {
    return CommonSdk::InjectorScope::GetInjector<CommonSdk::IServiceInjector<INotificationsService>>(
        scope, [&] { return std::make_shared<NotificationsInjector>(appId, config); });
}

void HostsideNotificationsService::Init(int32_t appId, const std::shared_ptr<const NotificationsConfig> &config) {
    CommonSdk::ScopedService::InitService<INotificationsService>(
        [&](const CommonSdk::ScopePtr &scope) { NotificationsInjector::Create(appId, config, scope); });
}

std::shared_ptr<INotificationsService> HostsideNotificationsService::Service() {
    return CommonSdk::ScopedService::GetService<INotificationsService>();
}

}
