#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// The base of the structs that name the places where an advert can play.
struct VideoAdsPlacements {};

struct WendalVideoAdsPlacements : VideoAdsPlacements {
    // Before a level, for a free booster. On the Island Stroll, PIE is used instead.
    static constexpr std::string_view EAB = "EAB";
    static constexpr std::string_view PIE = "PIE";
    // Between screens: before and after a level.
    static constexpr std::string_view PRG = "PRG";
    static constexpr std::string_view PTG = "PTG";
    // When the player is out of moves, and when he leaves the offer of more moves.
    static constexpr std::string_view OOM = "OOM";
    static constexpr std::string_view TA = "TA";
    // A reward after a win.
    static constexpr std::string_view WIN = "WIN";
    // Out of lives.
    static constexpr std::string_view OOL = "OOL";
    // Another spin of the daily spinner, and of the daily wheel.
    static constexpr std::string_view EXS = "EXS";
    static constexpr std::string_view EXS2 = "EXS2";
    // RUDO: in the tier challenge. OOPS: before a token of the colour scramble is lost.
    static constexpr std::string_view RUDO = "RUDO";
    static constexpr std::string_view OOPS = "OOPS";
};

// The rules and rewards of one placement.
class IPlacementHandler {
public:
    virtual ~IPlacementHandler() = default;
    // The rewards that its adverts have earned and nobody has taken yet. They are saved over restarts.
    virtual Norvex::RewardModels EarnedRewards() const = 0;
    virtual Norvex::RewardModels TakeRewards() = 0;
    // The placement's settings; may be null. "rewards" lists what it can grant.
    virtual Dictionary PropertiesData() const = 0;
};

class IOOMPlacementHandler : public virtual IPlacementHandler {
public:
    // The reward for one advert, and those for all that are offered in a row.
    virtual Norvex::RewardModel Reward() const = 0;
    virtual Norvex::RewardModels AvailableRewards() const = 0;
    virtual bool RewardsGrantedOnAdWatchFail() const = 0;
    virtual void SetVideoAdForAttemptSeen(bool value) = 0;
};

// Plays adverts. Some implementation is always bound.
class IVideoAdService {
public:
    virtual ~IVideoAdService() = default;

    // Chooses the placement for the calls that follow.
    virtual void SetPlacement(std::string_view placement, bool refreshProperties) = 0;
    virtual bool IsUserEligible() = 0;
    // Whether the player is eligible and an advert is ready.
    virtual bool CanPlay() = 0;
    // Calls back once, or never if another placement is chosen meanwhile.
    virtual void Play(Delegate<void(bool success)> callback) = 0;
    virtual void PlayTestAd(std::string_view placement) = 0;
    virtual void LoadInterstitial() = 0;
    virtual void DispatchAdButtonShowed() = 0;

    // The network and the creative of the last advert that was loaded. Both may be empty.
    virtual std::string LastLoadedAdNetwork() const = 0;
    virtual std::string LastLoadedAdCreative() const = 0;
    // For developers: no advert is shown, and each play ends as they choose.
    virtual bool DebugSkipAdEnabled() const = 0;
    virtual void SetDebugSkipAdEnabled(bool value) = 0;
    virtual bool DebugSkipAdSucceed() const = 0;
    virtual void SetDebugSkipAdSucceed(bool value) = 0;

    // The handler of the placement, or that of the current one if the name is empty. May be null.
    virtual IPlacementHandler *GetHandler(std::string_view placement = {}) = 0;
    template <typename Handler>
    Handler *GetHandler(std::string_view placement = {}) {
        return dynamic_cast<Handler *>(GetHandler(placement));
    }
    // Returns the earned rewards, which the caller has to pay. Until they are taken, no further advert plays at this
    // placement.
    Norvex::RewardModels TakeRewards(std::string_view placement) {
        IPlacementHandler *handler = GetHandler(placement);
        return handler ? handler->TakeRewards() : Norvex::RewardModels();
    }
};

// The placements whose advert has just been watched, so that no second one follows. Kept in memory only.
struct VideoAdPlacementWatchedRegistry {
    static void Register(std::string_view placement);
    static void Unregister(std::string_view placement);
    static bool Has(std::string_view placement);
    static void Clear();
};

}
