#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <optional>
#include <string>

// The library that finds adverts among several networks, loads them, and shows them on the whole screen.
namespace Norvex {

struct AdInfo {
    static constexpr std::string_view INTERSTITIAL = "INTER";
    static constexpr std::string_view REWARDED = "REWARDED";

    std::string AdUnitIdentifier;
    std::string AdFormat;
    std::string NetworkName;
    std::string NetworkPlacement;
    std::string Placement;
    std::string CreativeIdentifier;
    std::string DspName;
    // In US dollars.
    double Revenue = 0;

    bool operator==(const AdInfo &) const = default;
};

// An event about an advert, whatever its format.
struct AdCallback {
    enum class Kind {
        Loaded,
        LoadFailed,
        Displayed,
        DisplayFailed,
        Hidden,
        Clicked,
        RevenuePaid,
        ReceivedReward,
        // The advert was loaded too long ago, and was replaced by a new one.
        ExpiredAdReloaded,
        AdReviewCreativeIdGenerated
    };

    Kind kind;
    std::string adUnit;
    // Empty if the advert could not be loaded.
    AdInfo info;
    std::string error;
    // The kind of reward, as the network names it; only for ReceivedReward.
    std::string rewardLabel;
    int32_t rewardAmount = 0;

    // For logs: the kind, and details about the advert, the error or the reward.
    std::string_view Name() const;
    std::string Details() const;
};

enum class ConsentFlowUserGeography : int32_t { Unknown, Gdpr, Other };

struct AdSdkConfiguration {
    bool IsSuccessfullyInitialized = false;
    std::string CountryCode;
    Norvex::ConsentFlowUserGeography ConsentFlowUserGeography = ConsentFlowUserGeography::Unknown;
};

// The native side of advert mediation, created by FindPlugin.
class IAdMediationPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.AdMediation";

    virtual ~IAdMediationPlugin() = default;
    virtual void setDoNotSell(bool doesNotSell) = 0;
    virtual void setUserId(const std::string &userId) = 0;
    virtual void setExtraParameter(const std::string &key, const std::string &value) = 0;
    // Whether the native side calls AdMediation on the main thread.
    virtual void setInvokeEventsOnMainThread(bool does) = 0;
    virtual void initializeSdk() = 0;

    virtual bool isInterstitialReady(const std::string &adUnit) = 0;
    virtual void loadInterstitial(const std::string &adUnit) = 0;
    virtual void showInterstitial(const std::string &adUnit, const std::string &placement,
                                  const std::string &customData) = 0;
    virtual bool isRewardedAdReady(const std::string &adUnit) = 0;
    virtual void loadRewardedAd(const std::string &adUnit) = 0;
    virtual void showRewardedAd(const std::string &adUnit, const std::string &placement,
                                const std::string &customData) = 0;

    // --- For testers ---

    virtual void setVerboseLogging(bool isVerbose) = 0;
    virtual void setCreativeDebuggerEnabled(bool isEnabled) = 0;
    // Open the library's own screens.
    virtual void showMediationDebugger() = 0;
    virtual void showCreativeDebugger() = 0;
};

// Passes events of the library to the game, and the player's consent to the library.
class AdMediation {
public:
    static AdMediation &Current();

    // Returns null if the program has no native side.
    IAdMediationPlugin *Plugin();

    Signal<AdMediation, const AdSdkConfiguration &> OnSdkInitialized;
    Signal<AdMediation, const AdCallback &> OnAdCallback;
    // An advert that the player hasn't asked for covers the screen.
    Signal<AdMediation> OnInterstitialDisplayed;

    // Called by the native side.
    void AnnounceSdk(const AdSdkConfiguration &configuration) { OnSdkInitialized.Raise(configuration); }
    void Announce(const AdCallback &callback);
    void AnnounceInterstitial() { OnInterstitialDisplayed.Raise(); }

    // Whether the player consents to tracking. While empty, the library uses its stored answer.
    std::optional<bool> hasUserConsent;

private:
    std::shared_ptr<IAdMediationPlugin> plugin;
};

}
