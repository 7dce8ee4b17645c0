#pragma once

#include "Game/Adverts/AbstractVideoAdPropertyHandler.h"

#include "Engine/Services/Logging/TypedLogger.h"

namespace Tarrowby {

// The part of the advert service that doesn't depend on an advert network: it decides whether an advert may play at a
// placement, has it played by its subclass, and grants and reports what follows. It handles one play at a time: after a
// play's callback, the next play has to wait for the next frame.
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

    // Chooses the placement for the next calls. Without refreshProperties, it keeps the properties that it had before.
    void SetPlacement(std::string_view placement, bool refreshProperties) override;
    bool CanPlay() override { return IsUserEligible() && (HasEarnedReward() || IsAdAvailable()); }
    bool IsUserEligible() override { return HasEarnedReward() || (currentHandler && currentHandler->CanPlay()); }
    // Doesn't check again whether the player is eligible.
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

    // Copies the handlers. Two for one placement are a DuplicateKeyError.
    explicit AbstractVideoAdService(const Handlers &handlers);
    // Called by the constructor of the final class. After an error, which is logged, the service has no configuration.
    void Begin();
    // Whether an earned reward hasn't been taken yet. If so, the placement needs no further advert.
    bool HasEarnedReward() const { return currentHandler && !currentHandler->EarnedRewards().empty(); }

    // --- What a subclass supplies ---

    // The provider's name in analytics, and the suffix that the placement's name has there.
    virtual std::string AnalyticsId() const = 0;
    virtual std::string AnalyticsSuffix() const = 0;
    // Whether an advert of the current handler's type is loaded.
    virtual bool IsAdAvailable() = 0;
    // Shows the advert. Later calls OnRewarded, if there is a reward, and Finalize.
    virtual void PlayVideo() = 0;
    // Counts this advert towards the limits on how many the player may watch.
    virtual void RecordVideoPlayed() = 0;

    // --- What a subclass may change ---

    virtual void Initialize();
    virtual std::string GetPlatform() const;
    // Forgets the placement, and then calls back.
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
    // Empty while no placement is chosen.
    std::string currentPlacement;
    Ref<AbstractVideoAdPropertyHandler> currentHandler;
    std::string platform;
    // May be null.
    const VideoAdsConfigV2 *config = nullptr;
    std::map<std::string, Owned<AbstractVideoAdPropertyHandler>, std::less<>> propertyHandlers;

private:
    std::optional<AdConfig> GetAdConfigFromPlacement(const VideoAdsConfigV2::Placement &placement) const;

    bool debugSkipAdEnabled = false;
    bool debugSkipAdSucceed = true;
};

}
