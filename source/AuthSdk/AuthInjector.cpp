#include "AuthSdk/AuthService.h"

#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "OstrelSdk/OstrelService.h"

namespace Kelvane::AuthSdk {

using CommonSdk::InjectorScope;
using CommonSdk::ScopedService;
using CommonSdk::ScopePtr;

static gs::analytics::Analytics *GameAnalytics() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI();
    return client ? &client->Analytics() : nullptr;
}

void AuthService::Init(const std::shared_ptr<AuthSettings> &settings,
                       const std::shared_ptr<IGuestProvider> &guestProvider) {
    ScopedService::InitService<IAuthService>(
        [&](const ScopePtr &scope) { AuthInjector::Create(settings, scope, guestProvider); });
}

std::shared_ptr<IAuthService> AuthService::Service() { return ScopedService::GetService<IAuthService>(); }

AuthInjector::Pointer AuthInjector::Create(const std::shared_ptr<AuthSettings> &settings, const ScopePtr &scope,
                                           const std::shared_ptr<IGuestProvider> &guestProvider) {
    return InjectorScope::GetInjector<Pointer::element_type>(
        scope, [&] { return std::make_shared<AuthInjector>(settings, guestProvider); });
}

AuthInjector::Pointer AuthInjector::Create(const ScopePtr &scope) {
    return InjectorScope::GetInjector<Pointer::element_type>(scope);
}

AuthInjector::AuthInjector(std::shared_ptr<AuthSettings> settings, std::shared_ptr<IGuestProvider> guestProvider)
    : ConfigurableServiceInjector(std::move(settings)), GuestProvider(std::move(guestProvider)) {
    JwtPayloadPersister = [this] { return std::make_shared<AuthSdk::JwtPayloadPersister>(Folder()); };
    AnalyticsReporter = [] { return std::make_shared<Analytics::QuorvantAnalyticsReporter>(&GameAnalytics); };
    OstrelServiceProvider = [] { return OstrelSdk::OstrelService::Service(); };
    service = [this] { return CreateAuthService(); };
}

std::filesystem::path AuthInjector::Folder() const {
    return std::filesystem::path(CommonSettings()->applicationDataPath) / KelvaneBuildInfo::Name;
}

// The returned function doesn't refer to this injector, since the service may outlive it.
AuthService::GuestFactory AuthInjector::CreateGuest() const {
    return [provider = GuestProvider, isClient = ServiceSettings()->UseGsClientId,
            folder = Folder()]() -> std::shared_ptr<IGuest> {
        if (provider)
            return provider->Create();
        if (isClient)
            return std::make_shared<GsGuest>(gs::GS::Api().ClientId());
        return std::make_shared<Guest>(folder);
    };
}

std::shared_ptr<AuthService> AuthInjector::CreateAuthService() const {
    return std::make_shared<AuthService>(*ServiceSettings().Value(),
                                         AuthService::Collaborators{
                                             .executor = Executor().Value(),
                                             .timeFunctions = TimeFunctions().Value(),
                                             .httpService = HttpService().Value(),
                                             .appBehavior = CommonAppBehavior().Value(),
                                             .networkState = NetworkState().Value(),
                                             .persister = JwtPayloadPersister.Value(),
                                             .analyticsReporter = AnalyticsReporter.Value(),
                                             .ostrelService = OstrelServiceProvider.Value(),
                                             .guestRetriever = GuestRetriever ? GuestRetriever : CreateGuest(),
                                         });
}

void AuthInjector::PostInit() {
    const auto tellAnalytics = [](const Value &playerId) {
        if (gs::analytics::Analytics *analytics = GameAnalytics())
            analytics->PushGlobalParameter("playerId", playerId);
    };
    const auto tellAll = [tellAnalytics, context = CommonContext().Value()](const PlayerInfoPtr &player) {
        const Value playerId = player ? Value(player->PlayerId()) : Value();
        tellAnalytics(playerId);
        context->AddProvider(CommonSdk::CommonContextKey::PlayerId, playerId);
    };
    IAuthService &auth = *service.Value();
    if (const PlayerInfoPtr known = auth.PlayerInfo())
        tellAnalytics(known->PlayerId());
    auth.OnAuthenticated.Add(tellAll);
    auth.OnUnauthenticated.Add([tellAll, &auth] { tellAll(auth.PlayerInfo()); });
}

}
