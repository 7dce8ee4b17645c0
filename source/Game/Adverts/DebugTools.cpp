/*
 * Builds the "Advertisements" page of the debug menu, with switches for the advert settings, facts
 * about the player, forced placements and direct calls to the advert library. Most rows hold a
 * function that looks up its service or settings, because either may be absent. The switches write
 * straight into the loaded settings, the service or the map of forced placements, which the
 * placement handlers consult before their own rules. The two logs at the end listen to the
 * library's callbacks and sort them by ad unit.
 */
#include "Game/Adverts/AdsConfigInfoWidget.h"
#include "Game/Adverts/MaxAdService.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;

// Null without a configuration service, so callers that use the result directly have to check it.
static VideoAdsConfigV2 *FindSettings() {
    const auto *all = FindFeature<ConfigService>();
    return all ? all->Get<VideoAdsConfigV2>() : nullptr;
}
// Null also if the bound advert service is of another class, since the ad units belong to
// MaxAdService.
static MaxAdService *FindMediated() { return dynamic_cast<MaxAdService *>(FindFeature<IVideoAdService>()); }

// --- Player info ---

static std::string PayerLine(const Stats &stats) {
    const PayerType type = stats.Purchase().AdsPayerType();
    const std::string line = "Payer Type: " + Detail::DebugTextOf(type);
    // The days since the last purchase are added for these two types alone.
    if (type != PayerType::Lapsed && type != PayerType::Active)
        return line;
    const VideoAdsConfigV2 *settings = FindSettings();
    // Counts full days: a purchase 10 days and 5 hours ago is 882000 seconds, which gives 10. With
    // a limit of 30 the line ends in ", 10/30 days". Without settings the limit reads 0.
    return Format("{0}, {1}/{2} days", line, (TimeFormat::NowCached() - stats.Purchase().LastPurchaseAt()) / 86400,
                  settings ? settings->lapsedPayerDays : 0);
}

static std::string_view WorldName() {
    const auto *progression = FindFeature<ILevelProgressionManager>();
    // Without a progression the value is -1, which falls through to "Unknown".
    switch (progression ? progression->Type() : -1) {
    case WorldType::DEFAULT:
        return "Default";
    case WorldType::BISCANE_WALK:
        return "Biscane Walk";
    case WorldType::RAINBOW_RUN:
        return "Riruriz Ida";
    case WorldType::TIER_CHALLENGE:
        return "Tier Challenge";
    default:
        return "Unknown";
    }
}

static void CreatePlayerInfoData(const DebugForm &box) {
    box.First<Stats>().Text(&PayerLine);
    box.Text("Map (World) Type: {0}", &WorldName);
    const auto sessions = box.First<Sessions>();
    // Full days, so the player's age stays 0 until 86400 seconds after the install.
    sessions.Text("Player Age: {0} days",
                  [](Sessions &all) { return (TimeFormat::NowCached() - all.InstallDate()) / 86400; });
    sessions.Text("Player Install Date: {0}",
                  [](Sessions &all) { return DateTime::FromUnixSeconds(all.InstallDate()); });
    // Turns a getter of MaxAdService into a reader for a row. The inner function copies `read`, as
    // the parameter is gone by the time the row calls it. It finds the service anew on each call
    // and shows "N/A" without one.
    const auto unit = [](std::string (MaxAdService::*read)() const) {
        return [read] {
            const MaxAdService *service = FindMediated();
            return service ? (service->*read)() : "N/A";
        };
    };
    box.Text("Rewarded Ad Unit: {0}", unit(&MaxAdService::RewardedVideoAdUnit));
    box.Text("Interstitial Ad Unit: {0}", unit(&MaxAdService::InterstitialAdUnit));
}

// --- Forcing adverts ---

static void ForceSequentialAds(VideoAdsConfigV2 &settings) {
    // Uses find, since the index operator would add an empty placement to the settings.
    const auto found = settings.Placements.find(WendalVideoAdsPlacements::OOM);
    if (found == settings.Placements.end())
        return;
    VideoAdsConfigV2::Placement &placement = found->second;
    // Sets the flag alone. IsSequenceEnabled also asks for at least one step, so settings without
    // steps still play no sequence.
    if (placement.Default)
        placement.Default->Properties.SequenceData.Enabled = true;
    for (const auto &[key, variation] : placement.Variations)
        placement.Variations[key].Properties.SequenceData.Enabled = true;
}

static void AddSwitches(const DebugForm &box) {
    using Plugin = IAdMediationPlugin;
    // The plugin is handed over as a lookup and not as a pointer, since there may be none.
    const auto sdk = box.Of<Plugin>([] { return AdMediation::Current().Plugin(); });
    sdk.Button("Enable Verbose Logging", [](Plugin &plugin) { plugin.setVerboseLogging(true); });
    sdk.Button("Enable Creative Debugger", [](Plugin &plugin) { plugin.setCreativeDebuggerEnabled(true); });
    sdk.Button("Show Mediation Debugger", &Plugin::showMediationDebugger);
    sdk.Button("Show Creative Debugger", &Plugin::showCreativeDebugger);
    const auto settings = box.Of<VideoAdsConfigV2>(&FindSettings);
    settings.Switch("Ads Enabled", &VideoAdsConfigV2::enabled,
                    [](VideoAdsConfigV2 &config, bool is) { config.enabled = is; });
    settings.Switch("Interstitials Enabled", &VideoAdsConfigV2::adsInterstitialsEnabled,
                    [](VideoAdsConfigV2 &config, bool is) { config.adsInterstitialsEnabled = is; });
    const auto service = box.First<IVideoAdService>();
    service.Switch("Debug Skip Enabled", &IVideoAdService::DebugSkipAdEnabled, &IVideoAdService::SetDebugSkipAdEnabled);
    // The index follows the order of the captions: 0 is "Success" and 1 is "Failure". The getter
    // and the setter both rely on it.
    service.Choice(
        "Debug Skip Result", std::vector<std::string>{"Success", "Failure"},
        [](const IVideoAdService &ads) { return ads.DebugSkipAdSucceed() ? 0 : 1; },
        [](IVideoAdService &ads, int result) { ads.SetDebugSkipAdSucceed(result == 0); });
    settings.Button("Force Sequential Ads (OOM)", &ForceSequentialAds);
}

static void ForcePlacements(const DebugForm &box) {
    // The rows outlive this function, so they refer to the shared map itself but copy the name.
    // BasePlacementHandler::IsForcedOn reads the same map, and an entry that is true passes
    // CanPlay ahead of all limits.
    auto &forced = AbstractVideoAdPropertyHandler::ForceAdPlacement();
    for (const std::string &name : AdsConfigInfoWidget::AdPlacements())
        box.Switch(
            "Force Placement " + name, [&forced, name] { return forced.contains(name) && forced.at(name); },
            [&forced, name](bool is) { forced[name] = is; });
}

// --- The advert library, without the service ---

// Empty for callbacks that the log leaves out.
static std::string LogLine(const AdCallback &callback, bool isRewarded) {
    using enum AdCallback::Kind;
    static constexpr AdCallback::Kind onlyRewarded[] = {RevenuePaid, ReceivedReward, AdReviewCreativeIdGenerated};
    // An interstitial earns no reward, so its log drops these kinds. The empty result adds nothing
    // to the text.
    if (!isRewarded && std::ranges::count(onlyRewarded, callback.kind))
        return {};
    // Puts a second space after the colon. DisplayFailed gets it in the rewarded log but not in
    // the interstitial one, and ExpiredAdReloaded the other way round.
    const bool hasGap = isRewarded ? callback.kind == DisplayFailed || callback.kind == AdReviewCreativeIdGenerated
                                   : callback.kind == ExpiredAdReloaded;
    return Format("{0}:{1} {2}\n", callback.Name(), hasGap ? " " : "", callback.Details());
}

static void CreateAdLoadAndLogPanels(const DebugForm &page) {
    const auto box = page.AddChildBox("Interstitial and Rewarded Ads (skips AdService entirely)");
    const auto ads = box.Of<MaxAdService>(&FindMediated);
    // Wraps a library call as a button. `ads` may be held by reference because `add` is used only
    // within this function, while the button keeps its own copy of `use`. Without a plugin a press
    // does nothing.
    const auto add = [&ads](std::string_view caption, auto use) {
        ads.Button(caption, [use](const MaxAdService &service) {
            if (IAdMediationPlugin *plugin = AdMediation::Current().Plugin())
                use(*plugin, service);
        });
    };
    // These calls go past the placement rules and leave no entry in the service's list of shows.
    add("Load Interstitial", [](auto &sdk, auto &service) { sdk.loadInterstitial(service.InterstitialAdUnit()); });
    add("Show Interstitial",
        [](auto &sdk, auto &service) { sdk.showInterstitial(service.InterstitialAdUnit(), "", ""); });
    add("Load Rewarded Ad", [](auto &sdk, auto &service) { sdk.loadRewardedAd(service.RewardedVideoAdUnit()); });
    add("Show Rewarded Ad",
        [](auto &sdk, auto &service) { sdk.showRewardedAd(service.RewardedVideoAdUnit(), "", ""); });
    box.Switch("Can Show Interstitials Badge", &AdsInterstitialsHelper::CanShowInterstitialsBadge);
    box.Of<VideoAdsConfigV2>(&FindSettings).Switch("Interstitials Enabled", &VideoAdsConfigV2::adsInterstitialsEnabled);

    const auto addLog = [&page](std::string_view title, bool isRewarded) {
        // The row and the callback share this text, and it lives as long as either of them does.
        const auto log = std::make_shared<std::string>();
        const DebugRow row = page.AddChildBox(title).Field("", [log] { return *log; }, {.height = 150});
        AdMediation::Current().OnAdCallback.Add(
            {page.Root(), [=](const AdCallback &callback) {
                 const MaxAdService *service = FindMediated();
                 // Whatever isn't for the rewarded unit counts as interstitial, even a unit that
                 // the game doesn't know. Without MaxAdService nothing is logged.
                 if (!service || isRewarded != (callback.adUnit == service->RewardedVideoAdUnit()))
                     return;
                 *log += LogLine(callback, isRewarded);
                 row.Refresh();
             }});
    };
    addLog("Interstitial Ad Logs", false);
    addLog("Rewarded Ad Logs", true);
}

MENU_TOOL(AdsWidget, "Advertisements") {
    AddSwitches(page.AddChildBox("Ad Debugging"));
    CreatePlayerInfoData(page.AddChildBox("Player Info"));
    ForcePlacements(page.AddChildBox("Force Placements"));
    AdsConfigInfoWidget::AddTo(page.AddChildBox("Ads Placement Config"));
    // Gets the page and not a box, because it adds three boxes of its own.
    CreateAdLoadAndLogPanels(page);
}

}
