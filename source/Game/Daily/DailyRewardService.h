/*
 * Declares the service behind the daily reward: it works out which day of the sequence is due,
 * whether it can be claimed, and what happens to the streak. The clock comes from its own
 * DailyRewardTimeControl. Several answers build on others, so a change to Streak(),
 * CanClaimReward() or NextClaimAvailableTimeUtcSeconds() also shifts StreakCount() or
 * IsRewardCooldownComplete(). The reward source and the purchasable streak are plain members that
 * live as long as the service.
 */
#pragma once

#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Daily/DailyRewardTimeControl.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Norvex {
struct ConfigChangeEvent;
}

namespace Tarrowby {

class BiscaneCalendarUserData;

class DailyRewardServiceRewardSource final : public Norvex::IRewardSource {
public:
    std::optional<std::string> Id() const override { return "daily_reward"; }
    std::optional<std::string> DisplayName() const override { return "daily_reward"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }
};

// Buys a streak back. What it costs depends on the day, so the catalogue's price doesn't count.
class DailyRewardCoinPurchasable final : public IWendalPurchaseContextWithItem {
public:
    explicit DailyRewardCoinPurchasable(int32_t continueStreakCost);

    void UpdateContinueStreakCost(int32_t cost) { continueStreakCost = cost; }

    std::string StoreItemId() const;
    // The same as the store item's id, so both ids always lead to one catalogue entry.
    std::string ProductId() const override { return StoreItemId(); }
    std::optional<std::string> Id() const override { return "daily_rewards"; }
    std::optional<std::string> DisplayName() const override { return "daily_rewards"; }
    std::string PlacementID() const override { return "daily_reward"; }
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;
    // Only passes the result on: what follows a purchase is decided by whoever has bound
    // onComplete.
    void OnComplete(bool success) override { onComplete(success); }

    Delegate<void(bool success)> onComplete;

private:
    int32_t continueStreakCost;
};

// Takes the sequence of days from the configuration once: a changed one counts from the next start on.
class DailyRewardService final : public IDailyRewardService, public Target {
public:
    DailyRewardService();
    // EndLife() runs in this body because the members still exist here; they are destroyed once it
    // has ended.
    ~DailyRewardService() override { EndLife(); }
    static void Describe(TypeDescription<DailyRewardService> type);

    bool IsEnabledForUser() const override;
    DailyRewardServiceState ServiceState() const override { return time.GetServiceState(); }
    // There is no low time in this implementation, so DailyRewardTimeLeftView stays with its
    // normal background colour.
    bool IsOnLowTime() const override { return false; }

    const DailyRewardRewardInfo &GetRewardInfo(int32_t sequenceIndex) const override;
    int32_t GetCurrentRewardSequenceIndex() const override;
    int32_t GetLastCollectedRewardSequenceIndex() const override;
    bool IsLastRewardOfTheWeek() const override { return IsEndOfWeek(GetCurrentRewardSequenceIndex()); }

    void ClaimReward() override;
    void EndStreak() override;
    void BuyBackStreak() override;
    void ContinueStreak() override;

    int32_t CurrentStreak() const override { return int32_t(Streak()); }
    // Counts today's claim in advance. With 4 days claimed and the fifth open this is 4 + 1 = 5;
    // once the streak is 5 and nothing can be claimed, it is 5 + 0, so the number doesn't jump on
    // the claim.
    int64_t StreakCount() const override { return Streak() + (CanClaimReward() ? 1 : 0); }
    // In the same example this is 4 both before and after the claim. With a streak of 0 and
    // nothing to claim it is -1, so callers can't rely on a value of at least 0.
    int64_t BeforeClaimTodayClaimStreakCount() const override { return StreakCount() - 1; }
    int64_t LastRewardTimestamp() const override;
    bool HasFreeContinue() const override;
    int64_t NextClaimAvailableTimeUtcSeconds() const override;
    int64_t TimeNowInSeconds() const override { return time.TimeNowInSeconds(); }
    int64_t TimeLeftToClaimInSeconds() const override;
    // The very second of the next claim counts as complete. A next claim time of 0 has long
    // passed, so it never holds a player back.
    bool IsRewardCooldownComplete() const override { return TimeNowInSeconds() >= NextClaimAvailableTimeUtcSeconds(); }
    bool HasMissedADay() const override;
    bool CanClaimReward() const override;
    bool IsWaitingForNextReward() const override;
    bool DidRewardForCurrentPeriod() const override;
    bool EnableKeepStreakAliveOption() const override;
    int32_t KeepStreakCost() const override;

    std::shared_ptr<Norvex::ITimeboxEventModel> GetDailyDoubleTimebox() const override;
    bool IsDailyDoubleRunning() const override;
    int32_t GetDailyDoubleEndDayIndex() const override;
    const std::vector<int32_t> &DailyDoubleDefaultQuantityValues() const override {
        return dailyDoubleDefaultQuantityValues;
    }

    Norvex::IRewardSource &RewardSource() override { return rewardSource; }
    // Hands out the member itself, so an offset set through it stays in the service. The type is
    // written with its namespace because this method has the same name and hides it within the
    // class.
    Tarrowby::DailyRewardTimeControl &DailyRewardTimeControl() override { return time; }

private:
    static constexpr int32_t daysInWeek = 7;

    static const DailyRewardConfig &Config();
    static const BiscaneCalendarUserData &Calendar();
    // Indexes begin at 0, hence the + 1: index 6 gives 7 % 7 == 0 and ends the first week, index
    // 13 ends the second, and index 0 gives 1 and ends none.
    static bool IsEndOfWeek(int32_t index) { return (index + 1) % daysInWeek == 0; }
    int64_t Streak() const;

    void SetUpSequence();
    // Moves the time of the next claim if the time of the daily reset has changed.
    void RefreshDailyRewardTimingDetails() const;
    void OnServerTime();
    void OnConfigChange(const Norvex::ConfigChangeEvent &event);
    void Grant(int32_t sequenceIndex);

    Tarrowby::DailyRewardTimeControl time;
    DailyRewardServiceRewardSource rewardSource;
    // The rewards by day, cut to whole weeks; empty if fewer than 7 days are configured.
    std::vector<DailyRewardRewardInfo> currentDailyRewardSequence;
    std::vector<int32_t> dailyDoubleDefaultQuantityValues;
    // The cost is 0 until UpdateContinueStreakCost() sets one, so that has to come before the
    // price is used.
    DailyRewardCoinPurchasable keepStreakPurchasable{0};
    bool isTimingFresh = false;
};

class DailyRewardInstaller final : public Norvex::AbstractServiceInstaller<IDailyRewardService, DailyRewardService> {
public:
    static void Describe(TypeDescription<DailyRewardInstaller> type);
};

}
