#pragma once

#include "AttributionConsentSdk/AppleAdNetworkAnalytics.h"
#include "AttributionConsentSdk/AppleAdNetworkSettings.h"
#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Injection/ServiceInjector.h"

namespace Kelvane::ComplianceSdk {
class IComplianceService;
}

// Attribution to an advert network, and the prompt for consent to tracking. This platform has neither. The library is
// started anyway, so that all platforms start alike.
namespace Kelvane::AttributionConsentSdk {

class IAppleAdNetworkService {
public:
    virtual ~IAppleAdNetworkService() = default;
    virtual void RegisterAppForAdNetworkAttribution() = 0;
    virtual AttributionConsentSdk::TrackingStatus TrackingStatus() const = 0;
    virtual CommonSdk::FuturePtr<AttributionConsentSdk::TrackingStatus> ShowTrackingConsentDialog() = 0;
    virtual CommonSdk::FuturePtr<bool> IsTrackingAuthorized() = 0;
};

struct AppleAdNetworkService {
    static void Init(const std::shared_ptr<AppleAdNetworkSettings> &settings);
    // Throws an InvalidOperationError before Init.
    static std::shared_ptr<IAppleAdNetworkService> Service();
};

class NoopAppleAdNetworkService final : public IAppleAdNetworkService {
public:
    explicit NoopAppleAdNetworkService(std::shared_ptr<CommonSdk::IExecutor> executor)
        : executor(std::move(executor)) {}

    void RegisterAppForAdNetworkAttribution() override {}
    AttributionConsentSdk::TrackingStatus TrackingStatus() const override { return TrackingStatus::Unsupported; }
    CommonSdk::FuturePtr<AttributionConsentSdk::TrackingStatus> ShowTrackingConsentDialog() override;
    CommonSdk::FuturePtr<bool> IsTrackingAuthorized() override;

private:
    const std::shared_ptr<CommonSdk::IExecutor> executor;
};

// Whether the player is old enough to be asked for his consent.
class IAppleNetworkAgeGate {
public:
    virtual ~IAppleNetworkAgeGate() = default;
    virtual bool CanConsent() const = 0;
};

class NoAgeGate final : public IAppleNetworkAgeGate {
public:
    bool CanConsent() const override { return true; }
};

class ComplianceAgeGate final : public IAppleNetworkAgeGate {
public:
    explicit ComplianceAgeGate(std::shared_ptr<ComplianceSdk::IComplianceService> compliance)
        : compliance(std::move(compliance)) {}
    bool CanConsent() const override;

private:
    const std::shared_ptr<ComplianceSdk::IComplianceService> compliance;
};

class AppleAdNetworkInjector final
    : public CommonSdk::ConfigurableServiceInjector<IAppleAdNetworkService, AppleAdNetworkSettings> {
public:
    static std::shared_ptr<AppleAdNetworkInjector> Create(const std::shared_ptr<AppleAdNetworkSettings> &settings);
    // Returns the scope's injector, which must exist already.
    static std::shared_ptr<AppleAdNetworkInjector> Create(const CommonSdk::ScopePtr &scope);

    explicit AppleAdNetworkInjector(std::shared_ptr<AppleAdNetworkSettings> settings);

    CommonSdk::Holder<IAppleAdNetworkAnalytics> Analytics;
    CommonSdk::Holder<IAppleNetworkAgeGate> AgeGate;
};

}
