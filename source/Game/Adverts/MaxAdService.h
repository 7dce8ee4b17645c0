#pragma once

#include "Game/Adverts/WendalVideoAdService.h"
#include "Game/Player/Days/AdRecords.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Patience.h"

namespace Hostside {
class EventSystem;
}

namespace Tarrowby {

// Loads and shows the game's adverts through the mediation library, and reports each step to analytics. The advert on
// the screen is noted in the player's state, so that the next start can report it if the program ends meanwhile.
//
// Even if the library reports something twice, late or not at all, each play ends once and is paid once.
class MaxAdService final : public WendalVideoAdService {
public:
    struct Config {
        std::vector<Ref<AbstractVideoAdPropertyHandler>> propertyHandlers;
    };
    explicit MaxAdService(const Config &config);

    // Seconds that the game waits for an advert to appear and, once it is over, for the report that it was closed.
    static constexpr float APPEARANCE_LIMIT = 10;
    // Seconds that the game waits for the reward after an advert's end. Taps are ignored meanwhile, since they could
    // start another advert. A reward that is reported again within this time may be a repetition (IsToldAgain).
    static constexpr float REWARD_LIMIT = 1;

    bool IsUserEligible() override;
    // Has the library load both kinds of adverts, unless they are ready.
    void LoadInterstitial() override;
    void PlayTestAd(std::string_view placement) override;
    // The ids under which the mediation delivers adverts.
    std::string RewardedVideoAdUnit() const;
    std::string InterstitialAdUnit() const;

    static void Describe(TypeDescription<MaxAdService> type);

protected:
    std::string AnalyticsId() const override { return lastLoadedAdNetwork.empty() ? "Max" : lastLoadedAdNetwork; }
    std::string AnalyticsSuffix() const override { return " - Max"; }
    void Initialize() override;
    bool IsAdAvailable() override;
    void PlayVideo() override;
    void Finalize(bool success) override;

private:
    struct LoadedAdData {
        Norvex::AdInfo AdInfo;
        std::string UniqueAdId;
        // In Unix seconds.
        int64_t LoadTimestamp = 0;
    };
    struct EventDetails {
        const Norvex::AdInfo *info = nullptr;
        const Norvex::AdSdkConfiguration *sdkConfiguration = nullptr;
        std::string uniqueAdId;
    };
    // An advert, from its start until its reward has been paid. Adverts between levels bring none.
    struct Show {
        std::string adUnit;
        std::string placement;
        bool awaitsReward = false;
        bool hasAppeared = false;
        bool hasEnded = false;
        // Whether the game has stopped waiting for this advert.
        bool isOver = false;
        float appearedAt = 0;
        float seenFor = 0;

        void NoteTime();
    };

    static Norvex::IAdMediationPlugin &Sdk();
    bool IsInterstitial() const { return currentHandler && currentHandler->VideoType() == VideoAdsType::INTERSTITIAL; }
    AdTrackingState AdTracking() const;

    bool IsBlacklisted() const;
    void PassOnPrivacyChoice();
    void StartSdk();
    void CheckForAbandonedAds();
    void RecordDisplay(const std::string &adUnit);
    void Await(float limit, void (MaxAdService::*goOn)());
    void GiveUp();
    void AwaitReward();
    void EndShow();
    void PayLate(const std::string &placement);
    // The advert that is on the screen, or soon will be; or null.
    Show *Shown() { return shows.empty() || shows.back().isOver ? nullptr : &shows.back(); }
    std::vector<Show>::reverse_iterator FindUnpaid(const std::string &place);
    bool IsToldAgain(const Norvex::AdInfo &info, const Show &closed) const;
    void ForgetPaid();

    void OnSdkInitialized(const Norvex::AdSdkConfiguration &configuration);
    void OnAdCallback(const Norvex::AdCallback &callback);
    void OnAdLoaded(const std::string &adUnit, const Norvex::AdInfo &info);
    void OnAdLoadFailed(const std::string &adUnit, const std::string &error);
    void OnAdDisplayed(const std::string &adUnit, const Norvex::AdInfo &info);
    void OnAdHidden(const std::string &adUnit, const Norvex::AdInfo &info);
    void OnAdDisplayFailed(const std::string &adUnit, const Norvex::AdInfo &info);
    void OnAdReceivedReward(const Norvex::AdCallback &callback);
    void OnAdRevenuePaid(const std::string &adUnit, const Norvex::AdInfo &info);

    std::string GetUniqueAdId(const std::string &adUnit) const;
    void DispatchGameAdsEvent(std::string_view name, const EventDetails &details);
    void DispatchGameAdsEvent(std::string_view name, const std::string &adUnit, const Norvex::AdInfo &info);
    void LogAdEvent(std::string_view name, const Norvex::AdInfo &info) const;

    bool interstitialLoadRequested = false;
    bool rewardedAdLoadRequested = false;
    bool rewardedAdLoadInProgress = false;
    bool initialized = false;
    // When the advert started, in Unix seconds, and for how many seconds it was shown.
    std::optional<int64_t> adStartTime;
    std::optional<int32_t> adLength;
    std::map<std::string, LoadedAdData> lastLoadedAds;
    // Ordered by their start, the latest at the end.
    std::vector<Show> shows;
    struct LastReward {
        float at = -REWARD_LIMIT;
        Norvex::AdInfo info;
        float seenFor = 0;
    } lastReward;
    Routine patience;
    // Switched off while a reward is awaited.
    Ref<EventSystem> taps;
};

class MaxServiceInstaller final : public Norvex::AbstractServiceInstaller<IVideoAdService, MaxAdService> {
public:
    static void Describe(TypeDescription<MaxServiceInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    std::vector<Ref<AbstractVideoAdPropertyHandler>> propertyHandlers;
};

}
