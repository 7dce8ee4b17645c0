#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/IRewardFlowManager.h"

#include <optional>

namespace Tarrowby {

class RewardContainerProvider;

// Daily gifts for players who come back after a long time: what the older and newer kinds share. Times are in seconds.
class IReturningPlayerGifts : public virtual IAchievementModel {
public:
    // Whether the last gift was earned less than a day ago.
    virtual bool RewardEarnedToday() const = 0;
    // Whether the device's clock can be trusted.
    virtual bool IsTimeValid() const = 0;
    // Empty if there are no bonus moves for this difficulty.
    virtual std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const = 0;
};

// The older kind: a row of gifts. Opening the popup grants the next one.
class ILapsedUserAchievementModel : public virtual IReturningPlayerGifts {
public:
    virtual bool SuppressPopup() const = 0;
    virtual bool SuppressBadge() const = 0;
    virtual int64_t EventTimeLeft() const = 0;
    // Whether to tell the player that his device's clock can't be trusted. True only once.
    virtual bool ShouldShowTimeInvalidPopup() = 0;
};

// The newer kind of gifts for returning players, which can have several sequences.
class ILapsedPlayerV2AchievementModel : public virtual IReturningPlayerGifts {
public:
    struct Grant {
        // Valid until the next grant.
        Norvex::IRewardSource *source;
        std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    };

    virtual bool ReadyForReward() const = 0;
    // 0 if the gift can be claimed.
    virtual int64_t TimeUntilNextGiftSeconds() const = 0;
    // How long the player must stay away until new gifts await him; 0 if none are to come.
    virtual int64_t TimeUntilNextSequenceEligibleSeconds() const = 0;
    // Grants today's gift. The provider has the pictures of the gift's chest.
    virtual std::optional<Grant> TryGrantReward(RewardContainerProvider *containerProvider) = 0;
};

}
