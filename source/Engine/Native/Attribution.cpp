/*
 * Passes attribution events, pauses and the start-up settings to the native plug-in, which every
 * method looks up for itself through FindPlugin. Initialize comes first: it picks the platform's
 * tokens, sets the global parameters and starts the SDK with its first session held back.
 * OnAgeGateComplete then supplies the age settings and releases that session. Without a plug-in
 * the calls have no effect on attribution.
 */
#include "Engine/Native/Attribution.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Native/FindPlugin.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

#ifdef DEVELOPMENT_BUILD
// Selects the sandbox environment and debug logs; a release build gets production and suppressed
// logs instead.
constexpr bool IS_ATTRIBUTION_TESTED = true;
#else
constexpr bool IS_ATTRIBUTION_TESTED = false;
#endif

// --- Calls to the plug-in ---

void Adjust::TrackEvent(const AttributionEvent &event) {
    if (const auto plugin = FindPlugin<IAttributionPlugin>())
        plugin->trackEvent(event);
}

void Adjust::OnApplicationPause(bool isPaused) {
    if (const auto plugin = FindPlugin<IAttributionPlugin>())
        plugin->onPause(isPaused);
}

void Adjust::Describe(TypeDescription<Adjust> type) { type.Base<Component>(); }
DESCRIBED_TYPE(Adjust, "Norvex.Adjust")

// --- Designers' data ---

void AdjustPlatformData::Describe(TypeDescription<AdjustPlatformData> type) {
    type.Fields<&AdjustPlatformData::AppToken, &AdjustPlatformData::AppID>();
}

const std::optional<AdjustPlatformData> &AdjustData::GetPlatformData() const {
    // Amazon is tested first and has no fallback: an Amazon build without AmazonData gets an empty
    // optional, not AndroidData.
    if constexpr (Platform::IsAmazon)
        return AmazonData;
    else
        return Platform::IsIOS ? iOSData : AndroidData;
}

void AdjustData::Describe(TypeDescription<AdjustData> type) {
    type.Base<DataAsset>().Fields<&AdjustData::iOSData, &AdjustData::AndroidData, &AdjustData::AmazonData>();
}
DESCRIBED_TYPE(AdjustData, "Norvex.AdjustData")

// --- Initialisation ---

void AdjustInitializer::Initialize(const AdjustData &adjustData, const gs::Client &client, const std::string &ostrel) {
    if constexpr (Platform::IsEditor)
        return;
    // The host is created before the checks below, so the component exists even when attribution
    // doesn't start.
    SceneObject *host = SceneObject::New("Adjust");
    host->SurviveSceneLoads();
    host->AddComponent<Adjust>();
    const std::optional<AdjustPlatformData> &platform = adjustData.GetPlatformData();
    const auto plugin = FindPlugin<IAttributionPlugin>();
    if (!platform || !plugin)
        return;
    AttributionConfig config{.appToken = platform->AppToken,
                             .environment = GetEnvironment(),
                             .allowSuppressLogLevel = !IS_ATTRIBUTION_TESTED,
                             .sendInBackground = true,
                             .firstSessionDelay = true,
                             .logLevel =
                                 IS_ATTRIBUTION_TESTED ? AttributionConfig::Debug : AttributionConfig::Suppress};
    using Kelvane::CommonSdk::HostCommonService;
    // If the common service isn't running yet, fbAppId stays empty and the start goes on without
    // it.
    if (HostCommonService::IsRunning())
        config.fbAppId = HostCommonService::Service().CommonSettings()->facebookId.value_or("");
    // The global parameters are added before initSdk, so they are in place when the SDK starts.
    plugin->addGlobalCallbackParameter(GetPlatformKey(), GetDeviceId(client));
    plugin->addGlobalCallbackParameter("application_cd", platform->AppID);
    plugin->addGlobalCallbackParameter("ostrel", ostrel);
    plugin->initSdk(config);
}

void AdjustInitializer::OnAgeGateComplete(bool underAge) {
    const auto plugin = FindPlugin<IAttributionPlugin>();
    if (!plugin)
        return;
    // Both settings apply to the held-back session, so they must be set before
    // endFirstSessionDelay lets it go.
    plugin->setCoppaComplianceInDelay(underAge);
    plugin->setPlayStoreKidsComplianceInDelay(underAge);
    plugin->endFirstSessionDelay();
}

AttributionEnvironment AdjustInitializer::GetEnvironment() {
    return IS_ATTRIBUTION_TESTED ? AttributionEnvironment::Sandbox : AttributionEnvironment::Production;
}

std::string AdjustInitializer::GetDeviceId(const gs::Client &client) {
    // The value sent under GetPlatformKey is the client's "userId" identifier.
    return client.GetIdentifier<std::string>("userId");
}

}
