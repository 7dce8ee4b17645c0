#include "AttributionConsentSdk/AppleAdNetworkService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "ComplianceSdk/ComplianceService.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"

namespace Kelvane::AttributionConsentSdk {

using CommonSdk::InjectorScope;
using CommonSdk::ScopedService;

void AppleAdNetworkService::Init(const std::shared_ptr<AppleAdNetworkSettings> &settings) {
    ScopedService::InitService<IAppleAdNetworkService>([&](const CommonSdk::ScopePtr &) {
        const auto injector = AppleAdNetworkInjector::Create(settings);
        if (!Require(settings, "settings").DisableAutoAttribution)
            injector->Service()->RegisterAppForAdNetworkAttribution();
    });
}

std::shared_ptr<IAppleAdNetworkService> AppleAdNetworkService::Service() {
    return ScopedService::GetService<IAppleAdNetworkService>();
}

CommonSdk::FuturePtr<TrackingStatus> NoopAppleAdNetworkService::ShowTrackingConsentDialog() {
    return CompletedFuture(*executor, TrackingStatus());
}

CommonSdk::FuturePtr<bool> NoopAppleAdNetworkService::IsTrackingAuthorized() {
    return CompletedFuture(*executor, false);
}

bool ComplianceAgeGate::CanConsent() const {
    return compliance->ComplianceState()->Permission(ComplianceSdk::PermissionName::ShowIdfaConsent) ==
           ComplianceSdk::PermissionValue::Permitted;
}

std::shared_ptr<AppleAdNetworkInjector>
AppleAdNetworkInjector::Create(const std::shared_ptr<AppleAdNetworkSettings> &settings) {
    return InjectorScope::GetInjector<AppleAdNetworkInjector>(
        nullptr, [&] { return std::make_shared<AppleAdNetworkInjector>(settings); });
}

std::shared_ptr<AppleAdNetworkInjector> AppleAdNetworkInjector::Create(const CommonSdk::ScopePtr &scope) {
    return InjectorScope::GetInjector<AppleAdNetworkInjector>(scope);
}

static gs::analytics::Analytics *TrackerOfGame() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI();
    return client ? &client->Analytics() : nullptr;
}

AppleAdNetworkInjector::AppleAdNetworkInjector(std::shared_ptr<AppleAdNetworkSettings> settings)
    : ConfigurableServiceInjector(std::move(settings)) {
    service = [this] { return std::make_shared<NoopAppleAdNetworkService>(Executor().Value()); };
    Analytics = []() -> std::shared_ptr<IAppleAdNetworkAnalytics> {
        if (CommonSdk::CommonSettings::InHostside)
            return std::make_shared<QuorvantAppleAdNetworkAnalytics>(&TrackerOfGame);
        return std::make_shared<NullAppleAdNetworkAnalytics>();
    };
    AgeGate = [this]() -> std::shared_ptr<IAppleNetworkAgeGate> {
        if (ServiceSettings()->DisableAgeGate)
            return std::make_shared<NoAgeGate>();
        return std::make_shared<ComplianceAgeGate>(ComplianceSdk::ComplianceService::Service());
    };
}

}
