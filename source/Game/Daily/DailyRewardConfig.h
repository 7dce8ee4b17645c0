#pragma once

#include "Game/Rewards/RewardModelExposedData.h"

namespace Tarrowby {

enum class EventPurchaseType : int32_t { Free, SoftStoreItem, HardStoreItem };

// One day of the calendar.
class DailyRewardRewardInfo final : public Norvex::RewardInfo {
public:
    explicit DailyRewardRewardInfo(int32_t defaultCost) : ContinueStreakCost(defaultCost) {}

    // The price in coins to keep a streak that was broken on this day.
    int32_t ContinueStreakCost;

    void FromObject(const Value &value) override;
};

class DailyRewardSequence {
public:
    explicit DailyRewardSequence(int32_t defaultKeepStreakCost) : defaultKeepStreakCost(defaultKeepStreakCost) {}

    // In the order of the days' numbers.
    std::vector<DailyRewardRewardInfo> DailyRewardInfo;
    int32_t SequenceLength() const { return int32_t(DailyRewardInfo.size()); }

    void FromObject(const Value &value);

private:
    int32_t defaultKeepStreakCost;
};

// An offer that comes with the daily reward.
struct DailyDoubleRewardInfo {
    int32_t Index = 0;
    std::optional<std::string> StoreItemId;
    EventPurchaseType PurchaseType = EventPurchaseType::Free;
    // These replace the rewards of the store item.
    std::vector<RewardModelExposedData> Rewards;

    void FromObject(const Value &value);
};

// The calendar of the daily reward. The configuration must have both "dailyRewardSequence" and "dailyDoubleRewardInfo",
// which may be empty: if one is missing, the rest isn't read, such as the time of the reset.
class DailyRewardConfig final : public Norvex::AbstractConfigRoot {
public:
    static constexpr const char *DefaultResetTimeUtc = "00:00";

    bool Enabled = false;
    // Whether the daily features also work while the clock isn't trusted, and while the device is offline.
    bool BypassClockValidation = false;
    bool BypassConnectionValidation = false;
    int32_t MinimumLevel = 10;
    int32_t MinimumStreakForKeepStreakAlive = 0;
    std::optional<Tarrowby::DailyRewardSequence> DailyRewardSequence;
    // In the order of their indices.
    std::vector<DailyDoubleRewardInfo> DailyDoubleRewardList;
    float CtaButtonDelay = 0;
    // When a new day begins, in seconds after midnight; with the adjustment, an hour earlier in summer.
    int32_t ResetTimeOfDayUtcSeconds = 0;
    bool DayLightSavingAdjustment = false;

    bool DailyDoubleEnabled() const { return !DailyDoubleRewardList.empty(); }
    // Reads a text such as "17:30". An invalid one is logged, and gives midnight.
    static int32_t ParseResetTimeUtcSeconds(std::string_view text);

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DailyRewardConfig> type);

private:
    void ReadDailyDoubles(const Dictionary &offers);
};

}
