/*
 * Builds a debug page with two kinds of rows: those bound to the stored calendar data change the
 * streak and the time of the last reward, and those bound to the reward service show how it sees
 * the clock and the claim. The service's clock carries a debug offset in seconds, which the step
 * buttons add to and the last button sets to zero. Times are Unix seconds throughout.
 */
#include "Game/Daily/DailyRewardTimeControl.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

static std::string RewardTime(int64_t unixSeconds) {
    return ToText(Norvex::DateTimeUtil::GetDateTimeOf(unixSeconds), "MM/dd/yyyy HH:mm:ss");
}

static std::string OffsetText(IDailyRewardService &rewards) {
    const int64_t offset = rewards.DailyRewardTimeControl().DebugTimeOffsetInSeconds;
    // The sign is written separately and the span gets the absolute value, so that no part prints
    // a minus of its own. An offset of -90000 reads "- Days 01", then "01h 00m". Left-over seconds
    // aren't shown.
    const TimeSpan span = TimeSpan::FromSeconds(offset < 0 ? -offset : offset);
    return Format("{0}Days {1:D2}\n{2:D2}h {3:D2}m",
                  offset == 0  ? ""
                  : offset > 0 ? "+ "
                               : "- ",
                  span.Days(), span.Hours(), span.Minutes());
}

// The player's streak of daily rewards, and what the clock says of the next one.
CANVAS_TOOL(DailyRewardDebugWidget) {
    using Rewards = IDailyRewardService;
    using Player = BiscaneCalendarUserData;
    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    const DebugRowOptions all{.then = AfterEdit::Refresh};
    const auto player = page.First<Player>();
    const auto rewards = page.First<Rewards>();

    player.Number("Current streak", &Player::ConsecutiveRewardCount, &Player::SetConsecutiveRewardCount,
                  {.name = "currentStreakInputField", .then = AfterEdit::Refresh});
    // Moves the stored time back by 86400 seconds and leaves the streak alone, so that missed days
    // can be tried without touching the clock.
    player.Button(
        "Last reward one day earlier",
        [](Player &data) { data.SetLastRewardTimestamp(data.LastRewardTimestamp() - day); }, all);
    player.Button(
        "Reset",
        [](Player &data) {
            data.SetLastRewardTimestamp(0);
            data.SetConsecutiveRewardCount(0);
        },
        all);

    // The clock can change these values without an edit, so each row is read again every second.
    const auto show = [&rewards](std::string_view caption, std::string_view name, auto read) {
        rewards.Text(std::string(caption) + ": {0}", read,
                     {.name = std::string(name), .reads = ReadAgain::EverySecond});
    };
    show("Last reward", "lastRewardTimestampText",
         [](const Rewards &service) { return RewardTime(service.LastRewardTimestamp()); });
    show("Now", "timeNowText", [](const Rewards &service) { return RewardTime(service.TimeNowInSeconds()); });
    show("Clock is known", "timeValidText",
         [](Rewards &service) { return service.DailyRewardTimeControl().IsTimeValid(); });
    show("Today began", "todayBaseTimeText",
         [](Rewards &service) { return RewardTime(service.DailyRewardTimeControl().TodayBaseTimeInSeconds()); });
    show("Claimed today", "hasClaimedTodayText", &Rewards::DidRewardForCurrentPeriod);
    show("Missed a day", "hasMissedADayText", &Rewards::HasMissedADay);
    show("Can claim", "hasPendingRewardToClaimText", &Rewards::CanClaimReward);

    rewards.Text(&OffsetText, {.name = "debugTimeOffsetText"});
    const auto steps = rewards.Flow();
    // Makes six buttons, from "+1 Day" and "-1 Day" down to "-1 Minute". Each captures its signed
    // step by value, since the loop variables are gone when it is pressed: "-1 Hour" adds -3600.
    for (const auto &[unit, seconds] : {std::pair("Day", day), std::pair("Hour", hour), std::pair("Minute", minute)})
        for (const int64_t sign : {1, -1})
            steps.Button(
                Format("{0}1 {1}", sign > 0 ? "+" : "-", unit),
                [step = sign * seconds](Rewards &service) {
                    service.DailyRewardTimeControl().DebugTimeOffsetInSeconds += step;
                },
                all);
    steps.Button(
        "Reset Offset", [](Rewards &service) { service.DailyRewardTimeControl().DebugTimeOffsetInSeconds = 0; }, all);
}

}
