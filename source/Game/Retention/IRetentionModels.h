#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/IRewardFlowManager.h"

#include <optional>

namespace Tarrowby {

class RewardContainerProvider;

// Daily gifts for players who come back after a long time. There are two kinds. Times are in seconds.
class IReturningPlayerGifts : public virtual IAchievementModel {
public:
    // Less than a day ago.
    virtual bool RewardEarnedToday() const = 0;
    // Whether the device's clock can be believed.
    virtual bool IsTimeValid() const = 0;
    // None where it gives no moves on levels of that difficulty.
    virtual std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const = 0;
};

// The older kind: a row of gifts, each of which its popup grants as it opens.
class ILapsedUserAchievementModel : public virtual IReturningPlayerGifts {
public:
    virtual bool SuppressPopup() const = 0;
    // Its badge hides for now.
    virtual bool SuppressBadge() const = 0;
    virtual int64_t EventTimeLeft() const = 0;
    // It says yes only once.
    virtual bool ShouldShowTimeInvalidPopup() = 0;
};

// The newer kind, of which there can be several sequences.
class ILapsedPlayerV2AchievementModel : public virtual IReturningPlayerGifts {
public:
    struct Grant {
        // It lives until the next one.
        Norvex::IRewardSource *source;
        std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    };

    virtual bool ReadyForReward() const = 0;
    // 0 once it can be claimed.
    virtual int64_t TimeUntilNextGiftSeconds() const = 0;
    // Until gifts would await a player who doesn't come back meanwhile; 0 without any.
    virtual int64_t TimeUntilNextSequenceEligibleSeconds() const = 0;
    // The provider knows the chest that it comes in.
    virtual std::optional<Grant> TryGrantReward(RewardContainerProvider *containerProvider) = 0;
};

}
