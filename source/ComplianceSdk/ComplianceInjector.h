#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "CommonSdk/Settings/ServiceSettings.h"
#include "ComplianceSdk/AgeMapper.h"
#include "ComplianceSdk/CompliancePersist.h"
#include "ComplianceSdk/IComplianceService.h"
#include "ComplianceSdk/Permissions.h"
#include "ComplianceSdk/PlatformAgeProvider.h"

namespace Kelvane::ComplianceSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.ComplianceSdk";
    static constexpr std::string_view Version = "3.2.0";
    static constexpr int64_t BuildTime = 1787859920396;
};

class ComplianceSettings final : public CommonSdk::ServiceSettings {
public:
    // The service that all games share. An endpoint that was set is ignored.
    Uri ServiceEndpoint() const override;

    std::optional<ComplianceSdk::AndroidFakeAgeSignalsSimulations> AndroidFakeAgeSignalsSimulations;
};

class IComplianceAnalytics {
public:
    virtual ~IComplianceAnalytics() = default;
};

// Reports the player's choices and age class, as long as the service lives.
class Av1ComplianceAnalytics final : public IComplianceAnalytics {
public:
    explicit Av1ComplianceAnalytics(IComplianceService &service);
};

class NullComplianceAnalytics final : public IComplianceAnalytics {};

// Creates the compliance service. Its parts, such as AgeMapper, can be replaced before that.
class ComplianceInjector final : public CommonSdk::ConfigurableServiceInjector<IComplianceService, ComplianceSettings> {
public:
    // Returns the scope's injector, which is created if need be. All arguments may be null; a null scope stands for the
    // current one.
    static std::shared_ptr<CommonSdk::IServiceInjector<IComplianceService>>
    Create(const CommonSdk::ScopePtr &scope, const std::shared_ptr<ICompliancePersist> &customPersist,
           const std::shared_ptr<ComplianceSettings> &settings);

    ComplianceInjector(const std::shared_ptr<ICompliancePersist> &customPersist,
                       const std::shared_ptr<ComplianceSettings> &settings);

    // AgeStateDir returns the folder of the former age-gate library.
    std::filesystem::path AgeStateDir() const;
    std::filesystem::path ComplianceStateDir() const;

    CommonSdk::Holder<ICompliancePersist> Persist;
    CommonSdk::Holder<IAgeMapper> AgeMapper;
    CommonSdk::Holder<IPermissions> Permissions;
    CommonSdk::Holder<IPlatformAgeProvider> PlatformAgeRangeProvider;

private:
    std::shared_ptr<IComplianceService> CreateService();
    void SetIdentifiers(IComplianceService &made) const;
    void InitAnalytics(IComplianceService &made) { analytics = std::make_unique<Av1ComplianceAnalytics>(made); }

    std::unique_ptr<IComplianceAnalytics> analytics;
};

}
