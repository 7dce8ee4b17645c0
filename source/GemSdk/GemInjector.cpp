/*
 * Puts the live-event client together. The constructor gives each provider a factory.
 * CreateGemService takes the service's parts from the providers, among them the request queue, and
 * CreateRequestQueue in turn takes the endpoint, the player's id and the HTTP service from theirs.
 */
#include "GemSdk/GemInjector.h"

#include "AuthSdk/AuthService.h"
#include "CommonSdk/Http/Decorators/QueuedHttpService.h"
#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "GemSdk/GemService.h"
#include "GemSdk/HmacHttpService.h"

namespace Kelvane::GemSdk {

// Nothing here reads this object. It is there for what its construction does during static
// initialization, so don't remove it as unused.
static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> gemBuildInfo;

GemInjector::GemInjector(std::shared_ptr<GemSettings> settings) : ConfigurableServiceInjector(std::move(settings)) {
    // The factories hold a bare this, so they must not be called after the injector is gone.
    AwarderProvider = [this] { return CreateRewardClaimProvider(); };
    Endpoint = [this] { return std::make_shared<const Uri>(ServiceSettings()->Endpoint()); };
    service = [this] { return CreateGemService(); };
    RequestQueue = [this] { return CreateRequestQueue(); };
    PlayerId = [this] { return CreatePlayerIdFunc(); };
}

std::shared_ptr<GemInjector::Found> GemInjector::Create(const std::shared_ptr<GemSettings> &settings,
                                                        const CommonSdk::ScopePtr &scope) {
    // The factory refers to settings by reference, so it has to run before GetInjector returns.
    return CommonSdk::InjectorScope::GetInjector<Found>(scope, [&] { return std::make_shared<GemInjector>(settings); });
}

std::shared_ptr<GemInjector::Found> GemInjector::Create(const CommonSdk::ScopePtr &scope) {
    return CommonSdk::InjectorScope::GetInjector<Found>(scope);
}

std::shared_ptr<IRewardClaimProvider> GemInjector::CreateRewardClaimProvider() {
    return std::make_shared<RewardClaimProvider>();
}

std::shared_ptr<const GemUserEventRequestQueue::PlayerIdFunc> GemInjector::CreatePlayerIdFunc() {
    // One function serves all injectors. It captures nothing and asks AuthService at each call, so
    // it keeps no player's id from an earlier one.
    static const auto function = std::make_shared<const GemUserEventRequestQueue::PlayerIdFunc>([] {
        return AuthSdk::AuthService::Service()->Authenticated()->Then(
            [](const AuthSdk::PlayerInfoPtr &player) { return player->PlayerId(); });
    });
    return function;
}

std::shared_ptr<IRequestQueue> GemInjector::CreateRequestQueue() {
    const GemSettings &settings = *ServiceSettings().Value();
    // Built from the inside out: a request enters at JsonHttpService, then passes HmacHttpService
    // if there is a key, then the queue, and last the plain service.
    std::shared_ptr<CommonSdk::IHttpService> http =
        std::make_shared<CommonSdk::QueuedHttpService>(HttpService().Value());
    if (settings.HmacKey)
        http = std::make_shared<HmacHttpService>(http, TimeFunctions().Value(), FromBase64(*settings.HmacKey));
    // The result has to fit 32 bits: 2.5 seconds give 2500, and a span must stay below about 24.8
    // days.
    const auto milliseconds = [](TimeSpan span) { return int32_t(span.TotalMilliseconds()); };
    return std::make_shared<GemUserEventRequestQueue>(
        *Endpoint.Value(), *PlayerId.Value(), Executor().Value(), std::make_shared<CommonSdk::JsonHttpService>(http),
        milliseconds(settings.QueueSendLatency), milliseconds(settings.Timeout));
}

std::shared_ptr<IGemService> GemInjector::CreateGemService() {
    return std::make_shared<GemService>(GemServiceParts{
        .queue = RequestQueue.Value(),
        .rewardClaimProvider = AwarderProvider.Value(),
        .executor = Executor().Value(),
        .commonContextProvider = [context = CommonContext().Value()] { return context->GetContextFuture(); },
        .timeFunctions = TimeFunctions().Value(),
        .offlineEventStorageTimeoutDays = ServiceSettings()->OfflineEventStorageTimeoutDays,
        .persistentStoragePath = CommonSettings()->applicationDataPath,
    });
}

}
