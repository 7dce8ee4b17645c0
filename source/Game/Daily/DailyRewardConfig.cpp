/*
 * Turns the live configuration of the daily reward into typed fields.
 * DailyRewardConfig::FromObject leads: it reads the plain settings, then the days, then the offers
 * and the time of the reset, and stops early where a section is missing. Problems in the calendar
 * are logged through ReportCalendar, and reading goes on where it can. Days and offers are keyed
 * by numbers written as text, and both end up in numeric order.
 */
#include "Game/Daily/DailyRewardConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_ENUM(EventPurchaseType, "Tarrowby.EventPurchaseType", {"Free", EventPurchaseType::Free},
               {"SoftStoreItem", EventPurchaseType::SoftStoreItem}, {"HardStoreItem", EventPurchaseType::HardStoreItem})

static void ReportCalendar(std::string_view message, CallSite site = std::source_location::current()) {
    // The default argument is evaluated at the call, so the log points to the check that failed
    // and not to this helper.
    Services::GetLogger<DailyRewardConfig>().Error({message, site});
}

void DailyRewardRewardInfo::FromObject(const Value &value) {
    // The constructor has already filled in the sequence's default cost, which stands when the day
    // names none of its own.
    ConfigReader(value).ReadDefaulted("continueStreakCost", ContinueStreakCost);
    RewardInfo::FromObject(value);
}

void DailyRewardSequence::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    // Cleared before the check below, so a sequence without "rewardsByDay" ends up with no days
    // rather than with those of an earlier read.
    DailyRewardInfo.clear();
    Dictionary entries = nullptr;
    ConfigReader(value).Read("rewardsByDay", entries);
    if (!entries)
        return ReportCalendar(R"("dailyRewardSequence" json object is missing "rewardsByDay" field.)");

    // Sorted by number: the keys "10", "2" and "1" come out as 1, 2, 10, where sorting the texts
    // would put "10" before "2".
    std::map<int32_t, DailyRewardRewardInfo> days;
    for (const auto &[name, entry] : entries) {
        // Two keys can give the same number, such as "1" and "01". The first one read stays, and
        // the later one is only reported.
        if (const auto [day, isNew] = days.try_emplace(Parse<int32_t>(name), defaultKeepStreakCost); isNew)
            day->second.FromObject(entry);
        else
            ReportCalendar(
                R"("dailyRewardSequence" json object contains duplicated indexes on it "rewardsByDay" field.)");
    }
    // Only the order survives, not the numbers: days 1, 2 and 5 land at positions 0, 1 and 2.
    for (const auto &[number, day] : days)
        DailyRewardInfo.push_back(day);
}

// The index isn't read here; ReadDailyDoubles sets it from the entry's key.
void DailyDoubleRewardInfo::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("storeItemId", StoreItemId)
        .Read("purchaseType", PurchaseType)
        .Read("rewards", Rewards);
}

int32_t DailyRewardConfig::ParseResetTimeUtcSeconds(std::string_view text) {
    const std::optional<TimeSpan> time = TimeSpan::TryParse(text);
    // The range includes midnight and excludes a full day. "17:30" gives 63000 seconds.
    if (time && *time >= TimeSpan() && *time < TimeSpan::FromDays(1))
        return int32_t(time->TotalSeconds());
    ReportCalendar(Format("Invalid daily reward resetTimeUTC \"{0}\". Falling back to 00:00.", text));
    return 0;
}

void DailyRewardConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    // Fresh defaults let a key that is gone from a newer configuration fall back, instead of
    // keeping the value read last time.
    const DailyRewardConfig defaults;
    Dictionary sequence = nullptr;
    reader.ReadDefaulted("enabled", Enabled, defaults.Enabled)
        .ReadDefaulted("bypassClockValidation", BypassClockValidation, defaults.BypassClockValidation)
        .ReadDefaulted("bypassConnectionValidation", BypassConnectionValidation, defaults.BypassConnectionValidation)
        .ReadDefaulted("minimumLevel", MinimumLevel, defaults.MinimumLevel)
        .ReadDefaulted("minimumStreakForKeepStreakAlive", MinimumStreakForKeepStreakAlive,
                       defaults.MinimumStreakForKeepStreakAlive)
        .Read("dailyRewardSequence", sequence);
    if (!sequence)
        return ReportCalendar(R"(Missing "dailyRewardSequence" field.)");

    // Has to be known before the sequence is read, because each day starts out with this cost.
    int32_t keepStreakCost = 10;
    Dictionary doubles = nullptr;
    reader.ReadDefaulted("defaultKeepStreakCost", keepStreakCost).Read("dailyDoubleRewardInfo", doubles);
    DailyRewardSequence.emplace(keepStreakCost).FromObject(sequence);
    // Emptied before the check, so a configuration without offers also turns DailyDoubleEnabled
    // off.
    DailyDoubleRewardList.clear();
    if (!doubles)
        return;

    ReadDailyDoubles(doubles);
    std::string resetTime = DefaultResetTimeUtc;
    reader.ReadDefaulted("ctaButtonDelay", CtaButtonDelay, defaults.CtaButtonDelay)
        .ReadDefaulted("resetTimeUTC", resetTime)
        .ReadDefaulted("dayLightSavingAdjustment", DayLightSavingAdjustment, defaults.DayLightSavingAdjustment);
    ResetTimeOfDayUtcSeconds = ParseResetTimeUtcSeconds(resetTime);
}

void DailyRewardConfig::ReadDailyDoubles(const Dictionary &offers) {
    for (const auto &[name, offer] : offers) {
        // A key that isn't a number costs only its own offer; the others are still read.
        if (const std::optional<int32_t> index = TryParse<int32_t>(name))
            DailyDoubleRewardList.emplace_back(DailyDoubleRewardInfo{*index}).FromObject(offer);
        else
            ReportCalendar(Format("DailyDouble Reward Info FromObject could not parse {0} as int! Skipping", name));
    }
    // Offers with equal indices are all kept, and a stable sort leaves them in the order they were
    // read.
    std::ranges::stable_sort(DailyDoubleRewardList, {}, &DailyDoubleRewardInfo::Index);
}

void DailyRewardConfig::Describe(TypeDescription<DailyRewardConfig> type) {
    type.Mark(ConfigRootAttribute{"dailyReward"});
}
DESCRIBED_TYPE(DailyRewardConfig, "Tarrowby.DailyRewardConfig")
DESCRIBED_TYPE(ConfigRootHandler<DailyRewardConfig>, "Tarrowby.DailyRewardConfigHandler")

}
