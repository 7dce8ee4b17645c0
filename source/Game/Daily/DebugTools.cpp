/*
 * Builds two debug tools for the daily reward: a full menu page and a shorter canvas form. Both
 * show live values of the service, edit the player's streak and claim times, and share
 * ResetDailyReward() and AddTimeOffsetSteps(). In the menu, edits of the record go through
 * changes(), which finds the user, applies the edit and then calls ApplyChanges(). Test cases work
 * by rewriting the stored times relative to the current time, since the clock itself can't be
 * moved here.
 */
#include "Game/Daily/DailyRewardTimeControl.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using Norvex::TimeFormat;

static std::string RewardTime(int64_t unixSeconds) {
    return ToText(Norvex::DateTimeUtil::GetDateTimeOf(unixSeconds), "MM/dd/yyyy HH:mm:ss");
}

// Values below 1 stand for no real time and are shown as bare numbers, so 0 doesn't look like a
// date in 1970. 86400 becomes "86400 / 01/02/1970 00:00:00 UTC".
static std::string FormatTimestamp(int64_t seconds) {
    return seconds < 1 ? ToText(seconds) : Format("{0} / {1} UTC", seconds, RewardTime(seconds));
}

// Splits the absolute value and puts the sign in front, so that the minus appears once and not on
// every part: -90000 gives "-1d 1h 0m 0s".
static std::string FormatDuration(int64_t seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(std::abs(seconds));
    return Format("{0}{1}d {2}h {3}m {4}s", seconds < 0 ? "-" : "", span.Days(), span.Hours(), span.Minutes(),
                  span.Seconds());
}

namespace {

using DailyRewards = IDailyRewardService;
using RewardRecord = BiscaneCalendarUserData;

void AddTimeOffsetSteps(const DebugFormOf<DailyRewards> &rewards, std::string_view resetCaption) {
    const DebugRowOptions refreshes{.then = AfterEdit::Refresh};
    const auto steps = rewards.Flow();
    // Makes a plus and a minus button for each unit. The step is captured by value because the
    // button is pressed long after the loop has ended.
    for (const auto &[unit, seconds] :
         {std::pair("Minute", TimeFormat::MinuteInSeconds), std::pair("Hour", TimeFormat::HourInSeconds),
          std::pair("Day", TimeFormat::DayInSeconds)})
        for (const int64_t step : {seconds, -seconds})
            steps.Button(
                Format("{0}1 {1}", step > 0 ? "+" : "-", unit),
                [step](DailyRewards &now) { now.DailyRewardTimeControl().DebugTimeOffsetInSeconds += step; },
                refreshes);
    steps.Button(
        resetCaption, [](DailyRewards &now) { now.DailyRewardTimeControl().DebugTimeOffsetInSeconds = 0; }, refreshes);
}

// Resets the daily reward as for a new player, and the time offset to 0.
void ResetDailyReward(DailyRewards &rewards, const RewardRecord &record) {
    // The offset lives in the service and not in the player's record, so it has to be reset
    // separately.
    rewards.DailyRewardTimeControl().DebugTimeOffsetInSeconds = 0;
    record.SetConsecutiveRewardCount(0);
    record.SetLastRewardTimestamp(0);
    record.SetHasFreeContinue(true);
    // A time of 0 lies in the past, so the cooldown is complete at once.
    record.SetNextClaimAvailableTimeUtcSeconds(0);
    record.SetResetTimeOfDayUtcSeconds(0);
}

}

MENU_TOOL(DailyRewardWidget, "Daily Reward") {
    const DebugRowOptions refreshes{.then = AfterEdit::Refresh};
    // Adds a row that is read again every second, so that countdowns and states change while the
    // page is open.
    const auto show = [](const DebugFormOf<DailyRewards> &box, std::string_view name, auto read) {
        box.Text(std::string(name) + ": {0}", read, {.reads = ReadAgain::EverySecond});
    };
    // Turns a getter of Unix seconds into a reader that also shows the date. The inner function
    // copies the member pointer, as it outlives this call.
    const auto timeOf = [](int64_t (DailyRewards::*read)() const) {
        return [read](const DailyRewards &rewards) { return FormatTimestamp((rewards.*read)()); };
    };
    const auto state = page.AddChildBox("State Properties").First<DailyRewards>();
    show(state, "CurrentStreak", &DailyRewards::CurrentStreak);
    show(state, "LastRewardTimestamp", timeOf(&DailyRewards::LastRewardTimestamp));
    show(state, "HasFreeContinue", &DailyRewards::HasFreeContinue);
    show(state, "NextClaimAvailableTimeUtcSeconds", timeOf(&DailyRewards::NextClaimAvailableTimeUtcSeconds));

    const auto rest = page.AddChildBox("Class Properties").First<DailyRewards>();
    show(rest, "TimeNowInSeconds", timeOf(&DailyRewards::TimeNowInSeconds));
    show(rest, "IsRewardCooldownComplete", &DailyRewards::IsRewardCooldownComplete);
    show(rest, "HasMissedADay", &DailyRewards::HasMissedADay);
    show(rest, "CanClaimReward", &DailyRewards::CanClaimReward);
    show(rest, "IsWaitingForNextReward", &DailyRewards::IsWaitingForNextReward);
    show(rest, "DidRewardForCurrentPeriod", &DailyRewards::DidRewardForCurrentPeriod);
    show(rest, "StreakCount", &DailyRewards::StreakCount);
    show(rest, "BeforeClaimTodayClaimStreakCount", &DailyRewards::BeforeClaimTodayClaimStreakCount);
    show(rest, "TimeLeftToClaimInSeconds", &DailyRewards::TimeLeftToClaimInSeconds);
    show(rest, "EnableKeepStreakAliveOption", &DailyRewards::EnableKeepStreakAliveOption);
    show(rest, "IsLastRewardOfTheWeek", &DailyRewards::IsLastRewardOfTheWeek);
    show(rest, "IsDailyDoubleRunning", &DailyRewards::IsDailyDoubleRunning);
    show(rest, "KeepStreakCost", &DailyRewards::KeepStreakCost);

    // The offset is only shown: it has no effect on the time.
    const auto offset = page.AddChildBox("Time Offset").First<DailyRewards>();
    // Shows the raw seconds and their split form, such as "90000 (1d 1h 0m 0s)".
    show(offset, "DebugTimeOffsetInSeconds", [](DailyRewards &rewards) {
        const int64_t seconds = rewards.DailyRewardTimeControl().DebugTimeOffsetInSeconds;
        return Format("{0} ({1})", seconds, FormatDuration(seconds));
    });
    AddTimeOffsetSteps(offset, "Reset Time Offset");

    // Tools that edit the player's record do so through changes(), which also saves it.
    using Change = std::function<void(DailyRewards & rewards, RewardRecord & record)>;
    // Wraps an edit into a function a button can keep. The user and the record are looked up on
    // each press and not when the page is built. Both have to exist by then, as the pointers are
    // used unchecked.
    const auto changes = [](const Change &change) {
        return [change](DailyRewards &rewards) {
            User &user = *FindFeature<User>();
            change(rewards, *user.GetComponent<RewardRecord>());
            // Has to come after the edit, so that the edit is part of what gets saved.
            user.ApplyChanges();
        };
    };
    const auto overrides = page.AddChildBox("Manual State Overrides").First<DailyRewards>();
    // Writes only the count of days. The claim times stay as they are, so whether a reward can be
    // claimed doesn't follow from this number alone. The lower limit of 0 keeps out negative
    // streaks.
    const DebugRow streakField = overrides.Number("Current Streak", &DailyRewards::CurrentStreak,
                                                  [changes](DailyRewards &rewards, int32_t streak) {
                                                      changes([streak](DailyRewards &, RewardRecord &record) {
                                                          record.SetConsecutiveRewardCount(streak);
                                                      })(rewards);
                                                  },
                                                  {.from = 0, .then = AfterEdit::Refresh});
    // Shows the true streak every second, which also replaces what a tester is typing.
    page.RunEverySecondUntilClosed([streakField] { streakField.Refresh(); });
    // Always reads 0, because the field takes a distance from now and doesn't show the stored
    // time. Entering 2 sets the next claim to now + 7200 seconds.
    overrides.Number(
        "Set Next Claim To Now + Hours", [] { return 0; },
        [changes](DailyRewards &rewards, int32_t hours) {
            changes([hours](DailyRewards &now, RewardRecord &record) {
                record.SetNextClaimAvailableTimeUtcSeconds(now.TimeNowInSeconds() + hours * TimeFormat::HourInSeconds);
            })(rewards);
        });

    const auto cases = page.AddChildBox("Critical Test Cases").First<DailyRewards>();
    // Made once and used by two buttons, "Test 1" and "Reset Daily Reward State", which therefore
    // do the same.
    const auto reset = changes(&ResetDailyReward);
    // Sets the last claim to so many days ago, and the next one to a day after it.
    const auto claimed = [changes](int64_t daysAgo) {
        return changes([daysAgo](DailyRewards &rewards, RewardRecord &record) {
            // Read once per press, so that the last and the next claim are measured from the same
            // moment.
            const int64_t now = rewards.TimeNowInSeconds();
            DailyRewardTimeControl &time = rewards.DailyRewardTimeControl();
            // A player who has claimed has a streak of at least 1, so a streak of 0 is raised. A
            // longer one is kept.
            const int32_t streak = std::max(1, rewards.CurrentStreak());
            time.DebugTimeOffsetInSeconds = 0;
            record.SetConsecutiveRewardCount(streak);
            record.SetLastRewardTimestamp(now - daysAgo * TimeFormat::DayInSeconds);
            // With a free continue the reward could be claimed even after a missed day, which
            // would hide the case under test.
            record.SetHasFreeContinue(false);
            // After a claim today, the next one opens at tomorrow's reset and not 24 hours from
            // now. For 2 days ago, the last claim is now - 172800 and the next one was due at now
            // - 86400.
            record.SetNextClaimAvailableTimeUtcSeconds(daysAgo == 0 ? time.TomorrowBaseTimeInSeconds()
                                                                    : now - (daysAgo - 1) * TimeFormat::DayInSeconds);
        });
    };
    cases.Button("Test 1: Fresh Install / No Next Claim Persisted", reset, refreshes);
    cases.Button("Test 2: Claimed Today / Waiting For Next Reward", claimed(0), refreshes);
    cases.Button("Test 3: Missed A Day / Streak At Risk", claimed(2), refreshes);
    // Calls the service directly, so it follows the same path and checks as a claim in the game.
    cases.Button("Claim Reward", &DailyRewards::ClaimReward, refreshes);
    // The record isn't needed here: changes() is used for the ApplyChanges() that follows
    // EndStreak().
    cases.Button("End Streak", changes([](DailyRewards &rewards, RewardRecord &) { rewards.EndStreak(); }), refreshes);
    cases.Button("Reset Daily Reward State", reset, refreshes);
}

// Two lines for the canvas: -90000 gives "- Days 01" and "01h 00m", and an offset of 0 has no
// sign. Seconds are left out, as the buttons move by at least a minute.
static std::string OffsetText(IDailyRewardService &rewards) {
    const int64_t offset = rewards.DailyRewardTimeControl().DebugTimeOffsetInSeconds;
    const TimeSpan span = TimeSpan::FromSeconds(offset < 0 ? -offset : offset);
    return Format("{0}Days {1:D2}\n{2:D2}h {3:D2}m",
                  offset == 0  ? ""
                  : offset > 0 ? "+ "
                               : "- ",
                  span.Days(), span.Hours(), span.Minutes());
}

// A shorter form of the daily reward's tools, for the canvas.
CANVAS_TOOL(DailyRewardDebugWidget) {
    using Player = RewardRecord;
    const DebugRowOptions all{.then = AfterEdit::Refresh};
    // One form edits the player's record, the other reads the service that draws its conclusions
    // from it.
    const auto player = page.First<Player>();
    const auto rewards = page.First<DailyRewards>();

    player.Number("Current streak", &Player::ConsecutiveRewardCount, &Player::SetConsecutiveRewardCount,
                  {.name = "currentStreakInputField", .then = AfterEdit::Refresh});
    // Simulates the passing of a day by moving both stored times back. If the next claim was at
    // tomorrow's reset, one press puts it at today's, which has already passed, so the cooldown is
    // complete. A second press puts it at yesterday's.
    player.Button(
        "Last reward one day earlier",
        [](Player &data) {
            data.SetLastRewardTimestamp(data.LastRewardTimestamp() - TimeFormat::DayInSeconds);
            // The next claim has to move back by a day, too.
            data.SetNextClaimAvailableTimeUtcSeconds(data.NextClaimAvailableTimeUtcSeconds() -
                                                     TimeFormat::DayInSeconds);
        },
        all);
    player.Button(
        "Reset",
        [](Player &data) {
            // Without the service nothing is reset, not even the record, because
            // ResetDailyReward() needs both.
            if (DailyRewards *const service = FindFeature<DailyRewards>())
                ResetDailyReward(*service, data);
        },
        all);

    // Takes the form by reference, which is fine because this function is only called while the
    // page is being built. The name is copied into the row's options.
    const auto show = [&rewards](std::string_view caption, std::string_view name, auto read) {
        rewards.Text(std::string(caption) + ": {0}", read,
                     {.name = std::string(name), .reads = ReadAgain::EverySecond});
    };
    // Uses the plain date without the check in FormatTimestamp(), so a timestamp of 0 appears as a
    // date in 1970.
    show("Last reward", "lastRewardTimestampText",
         [](const DailyRewards &service) { return RewardTime(service.LastRewardTimestamp()); });
    show("Now", "timeNowText", [](const DailyRewards &service) { return RewardTime(service.TimeNowInSeconds()); });
    // Takes the service as non-const because DailyRewardTimeControl() isn't a const method.
    show("Clock is known", "timeValidText",
         [](DailyRewards &service) { return service.DailyRewardTimeControl().IsTimeValid(); });
    show("Today began", "todayBaseTimeText",
         [](DailyRewards &service) { return RewardTime(service.DailyRewardTimeControl().TodayBaseTimeInSeconds()); });
    show("Claimed today", "hasClaimedTodayText", &DailyRewards::DidRewardForCurrentPeriod);
    show("Missed a day", "hasMissedADayText", &DailyRewards::HasMissedADay);
    show("Can claim", "hasPendingRewardToClaimText", &DailyRewards::CanClaimReward);

    // Not read every second like the rows above: the offset buttons ask for a refresh after each
    // press.
    rewards.Text(&OffsetText, {.name = "debugTimeOffsetText"});
    AddTimeOffsetSteps(rewards, "Reset Offset");
}

}
