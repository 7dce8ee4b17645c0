#pragma once

#include "Game/Adverts/AbstractVideoAdPropertyHandler.h"

#include "Engine/Services/Logging/TypedLogger.h"

namespace Tarrowby {

// The half of the advert service that knows no network of adverts: it turns a placement into the decision whether an
// advert may play, has it played by its subclass, and grants and reports what follows. It knows one play at a time:
// who starts another one within the callback of a play does so a frame later.
class AbstractVideoAdService : public IVideoAdService, public Target {
public:
    using AdConfig = VideoAdsConfigV2::AdConfig;
    using Handlers = std::vector<Ref<AbstractVideoAdPropertyHandler>>;

    std::string LastLoadedAdNetwork() const override { return lastLoadedAdNetwork; }
    std::string LastLoadedAdCreative() const override { return lastLoadedAdCreative; }
    bool DebugSkipAdEnabled() const override { return debugSkipAdEnabled; }
    void SetDebugSkipAdEnabled(bool value) override { debugSkipAdEnabled = value; }
    bool DebugSkipAdSucceed() const override { return debugSkipAdSucceed; }
    void SetDebugSkipAdSucceed(bool value) override { debugSkipAdSucceed = value; }

    // Without a refresh the handler keeps the properties that it has.
    void SetPlacement(std::string_view placement, bool refreshProperties) override;
    bool CanPlay() override { return IsUserEligible() && (HasEarnedReward() || IsAdAvailable()); }
    bool IsUserEligible() override { return HasEarnedReward() || (currentHandler && currentHandler->CanPlay()); }
    // Whether the player is eligible is not asked again.
    void Play(Delegate<void(bool success)> newCallback) override;
    void PlayTestAd(std::string_view) override {}
    void DispatchAdButtonShowed() override;
    AbstractVideoAdPropertyHandler *GetHandler(std::string_view placement = {}) override;
    using IVideoAdService::GetHandler;

    // For developers: which of a placement's variations are meant for this player, and what keeps the others away.
    struct TargetingDebugInfo {
        bool DefaultMatches = false;
        std::vector<std::string> Matching;
        std::vector<std::string> Failing;
        std::map<std::string, std::vector<std::string>> Reasons;
    };
    virtual TargetingDebugInfo GetTargetingDebugInfo(std::string_view placement) const;
    virtual bool DoesConfigMatchPlayer(const AdConfig &adConfig) const = 0;

    static void Describe(TypeDescription<AbstractVideoAdService> type);

protected:
    static constexpr std::string_view GS_AD_LOGGER_PREFIX = "adops.video";
    static constexpr std::string_view IOS = "ios";
    static constexpr std::string_view ANDROID = "android";
    static constexpr std::string_view AMAZON = "amazon";

    // It works on copies. Two for one placement are a DuplicateKeyError.
    explicit AbstractVideoAdService(const Handlers &handlers);
    // For the constructor of the class that is built. After an error, which is logged, the service has no
    // configuration.
    void Begin();
    // Until somebody has taken it, the placement needs no further advert.
    bool HasEarnedReward() const { return currentHandler && !currentHandler->EarnedRewards().empty(); }

    // --- What a subclass supplies ---

    // The provider's name in analytics, and what follows the placement's name there.
    virtual std::string AnalyticsId() const = 0;
    virtual std::string AnalyticsSuffix() const = 0;
    // Whether an advert of the current handler's type is loaded.
    virtual bool IsAdAvailable() = 0;
    // Shows it. Later calls OnRewarded, if it was, and Finalize.
    virtual void PlayVideo() = 0;
    // One more view, for the limits.
    virtual void RecordVideoPlayed() = 0;

    // --- What it may change ---

    virtual void Initialize();
    virtual std::string GetPlatform() const;
    // Forgets the placement, and then answers the caller.
    virtual void Finalize(bool success);
    virtual void ClearPlacement();
    virtual void DebugSkipVideo(bool success);
    virtual bool ShouldRecordVideoPlayed() { return true; }
    virtual void OnRewarded();
    virtual void GrantAndProcessReward();
    virtual void DispatchAdButtonClicked();
    virtual void DispatchAdRequestEvent();
    virtual void DispatchAdResponseEvent(bool available);
    virtual void DispatchAdRewardedEvent();
    // The network's name of the placement on this platform. May be empty.
    virtual std::string GetPlacementZone(std::string_view placement) const;
    virtual std::vector<std::string> GetTargetingFailureReasons(const AdConfig &adConfig) const;

    std::string lastLoadedAdNetwork;
    std::string lastLoadedAdCreative;
    Norvex::TypedLogger &typedLogger;
    Delegate<void(bool success)> callback;
    // Empty without one.
    std::string currentPlacement;
    Ref<AbstractVideoAdPropertyHandler> currentHandler;
    std::string platform;
    // May be none.
    const VideoAdsConfigV2 *config = nullptr;
    std::map<std::string, Owned<AbstractVideoAdPropertyHandler>, std::less<>> propertyHandlers;

private:
    std::optional<AdConfig> GetAdConfigFromPlacement(const VideoAdsConfigV2::Placement &placement) const;

    bool debugSkipAdEnabled = false;
    bool debugSkipAdSucceed = true;
};

}
