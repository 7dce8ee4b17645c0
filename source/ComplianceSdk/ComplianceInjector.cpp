/*
 * Wires up the compliance service from its settings, storage, age rules, permissions and platform
 * data. The constructor stores factory functions in holders; CreateService asks the holders for
 * their values, builds the service, gives it the player's identifiers and then attaches the
 * analytics. The analytics handlers hang on the service's events and pass choices and age-gate
 * results on to the game services client.
 */
#include "ComplianceSdk/ComplianceInjector.h"

#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "ComplianceSdk/ComplianceService.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "OstrelSdk/OstrelService.h"

namespace Kelvane::ComplianceSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

Uri ComplianceSettings::ServiceEndpoint() const {
    using enum CommonSdk::RuntimeEnvironment;
    const CommonSdk::CommonSettings &common = Require(CommonSettings(), "common settings");
    // Only Production maps to itself; every other runtime environment uses the staging service.
    return GenerateServiceUrl("compliance", "v1", common.runtimeEnvironment == Production ? Production : Staging,
                              "main", common.serviceUrlRoot);
}

static void TrackCompliance(std::string_view event, const Dictionary &values) {
    // Without a client the event is dropped, not queued.
    if (const std::shared_ptr<gs::Client> client = gs::GS::GetAPI())
        client->Analytics().TrackEvent(event, values, true);
}

// The handlers capture nothing, so they don't depend on the lifetime of this object. Events carry
// the names of enum values, for example option DataSharing with choice OptOut.
Av1ComplianceAnalytics::Av1ComplianceAnalytics(IComplianceService &service) {
    service.OnComplianceStatusSet.Add([](ComplianceOption option, ComplianceStatus status) {
        TrackCompliance("COMPLIANCE", {{"option", NameOf(option)}, {"choice", NameOf(status)}});
    });
    service.OnAgeGateSelected.Add([](const StatePtr &state) {
        TrackCompliance("AGE_GATE_RESULT", {{"reportedAgeClass", NameOf(state->AgeClass())}});
    });
}

std::shared_ptr<CommonSdk::IServiceInjector<IComplianceService>>
ComplianceInjector::Create(const CommonSdk::ScopePtr &scope, const std::shared_ptr<ICompliancePersist> &customPersist,
                           const std::shared_ptr<ComplianceSettings> &settings) {
    // The function is for a scope that has no injector yet. If there is one, the customPersist and
    // settings of this call have no effect.
    return CommonSdk::InjectorScope::GetInjector<IServiceInjector<IComplianceService>>(
        scope, [&] { return std::make_shared<ComplianceInjector>(customPersist, settings); });
}

ComplianceInjector::ComplianceInjector(const std::shared_ptr<ICompliancePersist> &customPersist,
                                       const std::shared_ptr<ComplianceSettings> &settings)
    : ConfigurableServiceInjector(settings ? settings : std::make_shared<ComplianceSettings>()) {
    // The capture by value keeps customPersist alive along with the function. If it is null, the
    // file store is made here, and its constructor also migrates old records, so this touches the
    // disk.
    Persist = [this, customPersist]() -> std::shared_ptr<ICompliancePersist> {
        if (customPersist)
            return customPersist;
        return std::make_shared<CompliancePersist>(ComplianceStateDir(), AgeStateDir(),
                                                   *StorageDictionaryFactory().Value());
    };
    AgeMapper = [] { return std::make_shared<HostsideAgeMapper>(); };
    Permissions = [] { return std::make_shared<HostsidePermissions>(); };
    // The executor and the settings are read when the function runs, not when the injector is
    // constructed.
    PlatformAgeRangeProvider = [this] {
        return std::make_shared<GooglePlatformAgeProvider>(Executor().Value(),
                                                           ServiceSettings()->AndroidFakeAgeSignalsSimulations);
    };
    service = [this] { return CreateService(); };
}

std::filesystem::path ComplianceInjector::AgeStateDir() const {
    return std::filesystem::path(CommonSettings()->applicationDataPath) / "Kelvane.AgeGateSdk";
}

std::filesystem::path ComplianceInjector::ComplianceStateDir() const {
    // The build name doubles as a folder name on the device, so changing it would leave the stored
    // state behind.
    return std::filesystem::path(CommonSettings()->applicationDataPath) / KelvaneBuildInfo::Name;
}

std::shared_ptr<IComplianceService> ComplianceInjector::CreateService() {
    // The service gets its parts from the holders, so replacements must be in place by now.
    // gsGameId is used only if analyticsGameName is missing; a name that is set but empty is kept.
    const auto made = std::make_shared<ComplianceService>(ComplianceService::Collaborators{
        .executor = Executor().Value(),
        .persist = Persist.Value(),
        .ageMapper = AgeMapper.Value(),
        .timeFunctions = TimeFunctions().Value(),
        .countryCodeProvider = CountryCodeProvider().Value(),
        .httpService = HttpService().Value(),
        .permissions = Permissions.Value(),
        .serviceUrl = ServiceSettings()->ServiceEndpoint(),
        .deviceId = OstrelSdk::OstrelService::Service()->GetIdentifier(),
        .analyticsGameName = CommonSettings()->analyticsGameName.value_or(CommonSettings()->gsGameId),
        .platformAgeProvider = PlatformAgeRangeProvider.Value(),
    });
    // Identifiers are set before the service is handed out, because requests about a player need
    // one for their address.
    SetIdentifiers(*made);
    InitAnalytics(*made);
    return made;
}

void ComplianceInjector::SetIdentifiers(IComplianceService &made) const {
    made.SetIdentifier(IdentifierType::Ostrel, OstrelSdk::OstrelService::Service()->GetIdentifier());
    made.SetIdentifier(IdentifierType::FacebookId, CommonSettings()->facebookId);
    made.SetIdentifier(IdentifierType::FacebookInstantId, CommonSettings()->facebookInstantId);

    // IdentifierType has the same names as the platform's types. Identifiers that are not known yet are not waited for.
    const CommonSdk::PlatformIdentifiers platform = PlatformIdentifiersFactory()->GetPlatformIdentifiers()->Value();
    // A type without a namesake in IdentifierType parses to nothing, and its identifier is left
    // out.
    if (const auto type = ParseEnum<IdentifierType>(NameOf(platform.deviceId.type)))
        made.SetIdentifier(*type, platform.deviceId.id);
    if (const auto type = ParseEnum<IdentifierType>(NameOf(platform.advertisingId.type)))
        made.SetIdentifier(*type, platform.advertisingId.id);
}

}
