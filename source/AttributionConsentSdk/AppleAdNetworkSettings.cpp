#include "AttributionConsentSdk/AppleAdNetworkSettings.h"

#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::AttributionConsentSdk {

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

AppleAdNetworkSettingsBuilder AppleAdNetworkSettingsBuilder::Create(std::string rtsGameName) {
    Self builder;
    builder.Settings().RtsGameName = std::move(rtsGameName);
    return builder;
}

void AdNetworkPrefs::Describe(TypeDescription<AdNetworkPrefs> type) {
    constexpr CommonSdk::ResourceAttribute resource;
    type.Field<&AdNetworkPrefs::UseCustomLocalizations>("useCustomLocalizations")
        .Field<&AdNetworkPrefs::UseExternalAttributionReportEndpoint>("useExternalAttributionReportEndpoint")
        .Field<&AdNetworkPrefs::EarlyLockWindow1>("earlyLockWindow1", resource)
        .Field<&AdNetworkPrefs::EarlyLockWindow2>("earlyLockWindow2", resource)
        .Field<&AdNetworkPrefs::EarlyLockWindow3>("earlyLockWindow3", resource);
}

}
