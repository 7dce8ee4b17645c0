/*
 * Runs the consent prompt and keeps its state in one process-wide ConsentPrompt that all the
 * methods share. InitAndShowFirstPrompt starts the native side, which answers through OnReady or
 * the error callback. OnReady then ends the wait, denies everything or shows the first layer.
 * Answers from either layer reach OnDismissed, which updates advert mediation and then sends the
 * consent string to analytics.
 */
#include "Engine/Native/KvUsercentrics.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Scene/Patience.h"

namespace Norvex {

namespace {

struct ConsentPrompt {
    std::shared_ptr<IConsentPlugin> plugin;
    std::string url;
    bool isCmpRegion = false;
    // Set while the prompt is awaited: from the start of the request until the player has answered or need not be
    // asked.
    std::optional<Patience> asking;
};
constinit ProcessWide<ConsentPrompt> consentPrompt;

void LogConsent(const std::string &message) { Services::GetLogger<KvUsercentrics>().Info(message); }

}

void KvUsercentrics::InitAndShowFirstPrompt(const std::string &imageUrl, bool dontTrack) {
    ConsentPrompt &prompt = consentPrompt.Get();
    // Kept for GetBannerSettings, which reads it whenever a layer is shown.
    prompt.url = imageUrl;
    const Type *native = Type::Find(IConsentPlugin::ClassName);
    if (!native)
        return;
    // The plug-in is kept for ShowSettings and SendAnalytics, so a second call reuses it but
    // starts a new wait and initializes again.
    if (!prompt.plugin)
        prompt.plugin = native->Create<IConsentPlugin>();
    // The wait must begin before initialize: if a callback came during that call, setting it
    // afterwards would undo the callback's reset and leave IsAsking true.
    prompt.asking.emplace();
    prompt.plugin->initialize([dontTrack](const ConsentReadyStatus &status) { OnReady(status, dontTrack); },
                              [](const std::string &message) {
                                  LogConsent("error callback fired: " + message);
                                  consentPrompt.Get().asking.reset();
                                  SetAllConsents(true);
                              });
}

void KvUsercentrics::OnReady(const ConsentReadyStatus &status, bool dontTrack) {
    LogConsent(
        Format("initialized with status: {0}", Format("bannerRequiredAtLocation={0}, shouldCollectConsent={1}",
                                                      status.bannerRequiredAtLocation, status.shouldCollectConsent)));
    ConsentPrompt &prompt = consentPrompt.Get();
    prompt.isCmpRegion = status.bannerRequiredAtLocation;
    // No prompt is needed, and the consent in mediation stays as it was. With a banner required
    // but nothing to collect, isCmpRegion is still true, so ShowSettings works.
    if (!prompt.isCmpRegion || !status.shouldCollectConsent)
        return prompt.asking.reset();
    // Tested before the time limit, because a denial shows nothing and so applies however late the
    // native side is ready.
    if (dontTrack) {
        prompt.asking.reset();
        LogConsent("skipping tracking since dontTrack was true");
        prompt.plugin->denyAll();
        SetAllConsents(false);
        return SendAnalytics();
    }
    // The patience has run out, so the game may have gone on; a prompt now would cover it. Consent
    // stays unchanged.
    if (!IsAsking())
        return LogConsent("is ready too late, and asks at the next start");
    prompt.plugin->showFirstLayer(GetBannerSettings(), [](const std::vector<ServiceConsent> &consents) {
        consentPrompt.Get().asking.reset();
        std::string response;
        // The separator is left out while the response is empty, so the list has no leading comma.
        for (const ServiceConsent &consent : consents)
            response += Format("{0}{1}={2}", response.empty() ? "" : ", ", consent.service, consent.isGranted);
        LogConsent(Format("first layer response: {0}", response));
        OnDismissed(consents);
    });
}

void KvUsercentrics::ShowSettings() {
    if (const std::shared_ptr<IConsentPlugin> plugin = consentPrompt.Get().plugin; plugin && IsInCmpRegion())
        plugin->showSecondLayer(GetBannerSettings(), &OnDismissed);
}

bool KvUsercentrics::IsAsking() {
    const std::optional<Patience> &asking = consentPrompt.Get().asking;
    return asking && !asking->IsOver();
}

bool KvUsercentrics::IsInCmpRegion() { return consentPrompt.Get().isCmpRegion; }

void KvUsercentrics::ForceCmpRegion() { consentPrompt.Get().isCmpRegion = true; }

void KvUsercentrics::OnDismissed(const std::vector<ServiceConsent> &consents) {
    ApplyCmpConsents(consents);
    SendAnalytics();
}

void KvUsercentrics::SetAllConsents(bool consent) { AdMediation::Current().hasUserConsent = consent; }

void KvUsercentrics::ApplyCmpConsents(const std::vector<ServiceConsent> &consents) {
    // One denied service among five makes the result false; an empty list gives true.
    SetAllConsents(std::ranges::all_of(consents, &ServiceConsent::isGranted));
}

void KvUsercentrics::SendAnalytics() {
    const std::shared_ptr<IConsentPlugin> plugin = consentPrompt.Get().plugin;
    if (!plugin)
        return;
    // The controller's id is read now and captured, since the consent string may arrive after this
    // method has returned.
    plugin->getTcfData([controllerId = plugin->getControllerId()](const std::string &tcString) {
        // The client is fetched when the string arrives, and the event is dropped if there is none
        // by then.
        if (const std::shared_ptr<gs::Client> client = gs::GS::GetAPI())
            client->Analytics().TrackEvent("CONSENT_MANAGEMENT",
                                           {{"ConsentManagementPlatform", "Usercentrics"},
                                            {"cmpDeviceId", controllerId},
                                            {"tcConsentString", tcString}},
                                           true);
    });
}

BannerSettings KvUsercentrics::GetBannerSettings() {
    using Settings = BannerSettings;
    // Both layers use these settings. With the back button disabled and no close button on the
    // second layer, neither offers a way past the question.
    return {.layout = Settings::Layout::PopupCenter,
            .headerImageUrl = consentPrompt.Get().url,
            .headerImageHeight = 150,
            .headerImageAlignment = Settings::Alignment::Center,
            .titleAlignment = Settings::Alignment::Center,
            .messageAlignment = Settings::Alignment::Center,
            .buttons = {Settings::Button::AcceptAll, Settings::Button::More},
            .overlayOpacity = 1,
            .secondLayerHasCloseButton = false,
            .disablesSystemBackButton = true,
            .isFullScreen = true};
}

}
