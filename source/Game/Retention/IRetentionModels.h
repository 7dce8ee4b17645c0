#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Engine/Rewards/IRewardFlowManager.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// The gifts for players who come back after a long time.
class ILapsedUserAchievementModel : public virtual IAchievementModel {
public:
    virtual bool SuppressPopup() const = 0;
    // Its badge hides for now.
    virtual bool SuppressBadge() const = 0;
    // In seconds.
    virtual int64_t EventTimeLeft() const = 0;
    // None where it gives no moves on levels of that difficulty.
    virtual std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const = 0;
    virtual bool IsTimeValid() const = 0;
    virtual bool RewardEarnedToday() const = 0;
    // It says yes only once.
    virtual bool ShouldShowTimeInvalidPopup() = 0;
};

class ILapsedPlayerV2AchievementModel : public virtual IAchievementModel {
public:
    struct Grant {
        Norvex::IRewardSource *source;
        std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    };

    virtual bool ReadyForReward() const = 0;
    // None where it gives no moves on levels of that difficulty.
    virtual std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const = 0;
    virtual bool IsTimeValid() const = 0;
    // The provider knows the chest that it comes in.
    virtual std::optional<Grant> TryGrantReward(DataAsset *containerProvider) = 0;
};

}
