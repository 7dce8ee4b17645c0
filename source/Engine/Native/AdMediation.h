#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <optional>
#include <string>

// The library that finds adverts among several networks, loads them, and shows them over the whole screen.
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

// What happens to an advert, of either format.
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
        // It was loaded too long ago, and there is a new one in its place.
        ExpiredAdReloaded,
        AdReviewCreativeIdGenerated
    };

    Kind kind;
    std::string adUnit;
    // Not filled in when it could not be loaded.
    AdInfo info;
    // Of a failure.
    std::string error;
    // Only of a reward, as the network names it.
    std::string rewardLabel;
    int32_t rewardAmount = 0;

    // For logs: what has happened, and the advert, error or reward that it is about.
    std::string_view Name() const;
    std::string Details() const;
};

enum class ConsentFlowUserGeography : int32_t { Unknown, Gdpr, Other };

struct AdSdkConfiguration {
    bool IsSuccessfullyInitialized = false;
    std::string CountryCode;
    Norvex::ConsentFlowUserGeography ConsentFlowUserGeography = ConsentFlowUserGeography::Unknown;
};

// The native side. It is found by the name of its class.
class IAdMediationPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.AdMediation";

    virtual ~IAdMediationPlugin() = default;
    virtual void setDoNotSell(bool doesNotSell) = 0;
    virtual void setUserId(const std::string &userId) = 0;
    virtual void setExtraParameter(const std::string &key, const std::string &value) = 0;
    // It answers through AdMediation, on the main thread if it was asked to.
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
    // Each is a screen of the library's own.
    virtual void showMediationDebugger() = 0;
    virtual void showCreativeDebugger() = 0;
};

// What the library tells the game, and is told by it.
class AdMediation {
public:
    static AdMediation &Current();

    // None where the program has no native side.
    IAdMediationPlugin *Plugin();

    Signal<AdMediation, const AdSdkConfiguration &> OnSdkInitialized;
    Signal<AdMediation, const AdCallback &> OnAdCallback;
    // An advert that nobody asked for has covered the screen.
    Signal<AdMediation> OnInterstitialDisplayed;

    // For the native side.
    void AnnounceSdk(const AdSdkConfiguration &configuration) { OnSdkInitialized.Raise(configuration); }
    void Announce(const AdCallback &callback);
    void AnnounceInterstitial() { OnInterstitialDisplayed.Raise(); }

    // To tracking. Until the game says, the library goes by what it has kept.
    std::optional<bool> hasUserConsent;

private:
    std::shared_ptr<IAdMediationPlugin> plugin;
};

}
