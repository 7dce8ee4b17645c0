#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <vector>

namespace Norvex {
class IRewardSource;
class ITimeboxEventModel;
}

namespace Tarrowby {

class DailyRewardRewardInfo;
class DailyRewardTimeControl;

enum class DailyRewardServiceState : int32_t { Healthy, BlockedDueConnectionIssues };

// The calendar of daily rewards, which goes by the backend's clock. It covers whole weeks, then begins anew. Days
// claimed in a row are a streak. After a missed day, the player pays coins to keep the streak, or starts again with the
// first day.
//
// Times are Unix seconds. An index counts the calendar's days from 0.
class IDailyRewardService {
public:
    virtual ~IDailyRewardService() = default;

    virtual bool IsEnabledForUser() const = 0;
    virtual DailyRewardServiceState ServiceState() const = 0;
    virtual bool IsOnLowTime() const = 0;

    // --- Reward sequence. Only for players who have the calendar. ---

    // An index beyond the last day goes on with the first.
    virtual const DailyRewardRewardInfo &GetRewardInfo(int32_t sequenceIndex) const = 0;
    // The index of today's reward, both before and after its claim.
    virtual int32_t GetCurrentRewardSequenceIndex() const = 0;
    virtual int32_t GetLastCollectedRewardSequenceIndex() const = 0;
    virtual bool IsLastRewardOfTheWeek() const = 0;

    // --- What the player can do ---

    // Only logs if the time isn't known, or there is nothing to claim.
    virtual void ClaimReward() = 0;
    virtual void EndStreak() = 0;
    // Takes a player without enough coins to the store.
    virtual void BuyBackStreak() = 0;
    // Keeps the streak, as if the player had come yesterday. Called once this has been paid for, or given.
    virtual void ContinueStreak() = 0;

    // --- The streak ---

    // The number of days claimed in a row so far.
    virtual int32_t CurrentStreak() const = 0;
    // StreakCount includes today's claim, even if it is still to come. The other function leaves it out.
    virtual int64_t StreakCount() const = 0;
    virtual int64_t BeforeClaimTodayClaimStreakCount() const = 0;
    virtual int64_t LastRewardTimestamp() const = 0;
    // Whether the next reward can be claimed at any time, even after a missed day.
    virtual bool HasFreeContinue() const = 0;
    virtual int64_t NextClaimAvailableTimeUtcSeconds() const = 0;
    virtual int64_t TimeNowInSeconds() const = 0;
    virtual int64_t TimeLeftToClaimInSeconds() const = 0;
    virtual bool IsRewardCooldownComplete() const = 0;
    virtual bool HasMissedADay() const = 0;
    virtual bool CanClaimReward() const = 0;
    virtual bool IsWaitingForNextReward() const = 0;
    virtual bool DidRewardForCurrentPeriod() const = 0;
    // Whether the streak is long enough to be kept for coins.
    virtual bool EnableKeepStreakAliveOption() const = 0;
    virtual int32_t KeepStreakCost() const = 0;

    // --- Daily double. While its timebox runs, everything is doubled. ---

    virtual std::shared_ptr<Norvex::ITimeboxEventModel> GetDailyDoubleTimebox() const = 0;
    virtual bool IsDailyDoubleRunning() const = 0;
    // The number of the streak's day on which the timebox ends; 1 while it doesn't run.
    virtual int32_t GetDailyDoubleEndDayIndex() const = 0;
    // The quantity of the first reward in each offer of the daily double, in the order of the offers.
    virtual const std::vector<int32_t> &DailyDoubleDefaultQuantityValues() const = 0;

    virtual Norvex::IRewardSource &RewardSource() = 0;
    virtual Tarrowby::DailyRewardTimeControl &DailyRewardTimeControl() = 0;

    Signal<IDailyRewardService> StreakContinued;
    Signal<IDailyRewardService> RewardClaimed;

protected:
    void RaiseStreakContinued() { StreakContinued.Raise(); }
    void RaiseRewardClaimed() { RewardClaimed.Raise(); }
};

}
