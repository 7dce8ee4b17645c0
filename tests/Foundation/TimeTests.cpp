/*
 * Checks spans, dates, time zones and clocks, and the game time built upon them. A ManualClock
 * takes the place of the machine's clock while it lives, which fixes the present time and the
 * local zone, so a test must create it before it asks for either. The tests of ServersTime and
 * EarlyStart then move the device's clock and the run time apart, let the server's time be heard,
 * and check how moments noted earlier are put right. Texts are checked in both directions, written
 * by pattern and read back.
 */
#include "Foundation/Time.h"

#include "Foundation/EarlyStart.h"

#include <gtest/gtest.h>

#include <vector>

TEST(TimeSpan, TakesTimesApart) {
    // The parts are cut towards zero and share the sign: -27.5 hours are -1 day, -3 hours and -30
    // minutes.
    const TimeSpan span = TimeSpan::FromHours(-27.5);
    EXPECT_EQ(span.Days(), -1);
    EXPECT_EQ(span.Hours(), -3);
    EXPECT_EQ(span.Minutes(), -30);
    EXPECT_EQ(span.TotalMinutes(), -1650);
    EXPECT_EQ(TimeSpan::FromMilliseconds(int64_t(1'700'000'000'001)).Ticks(), 17'000'000'000'010'000);
    // 2^40 days of 864,000,000,000 ticks come to about 9.5e23, far beyond the 9.2e18 that an
    // int64_t holds.
    EXPECT_THROW(TimeSpan::FromDays(int64_t(1) << 40), OverflowError);
}

TEST(TimeSpan, WritesAndReads) {
    const std::pair<TimeSpan, const char *> cases[]{
        {TimeSpan(), "00:00:00"},
        {TimeSpan::FromSeconds(-3723.5), "-01:02:03.5000000"},
        {TimeSpan::FromDays(12) + TimeSpan::FromTicks(1), "12.00:00:00.0000001"},
    };
    for (const auto &[span, text] : cases) {
        EXPECT_EQ(ToText(span), text);
        EXPECT_EQ(TimeSpan::Parse(text), span);
    }
    EXPECT_EQ(ToText(TimeSpan::FromSeconds(93784), "dd\\.hh\\:mm\\:ss"), "01.02:03:04");
    EXPECT_EQ(TimeSpan::TryParse(" 17:30 "), TimeSpan::FromMinutes(1050));
    // A bare number counts days, whereas two parts with a colon are hours and minutes, as in 17:30
    // above, 17 * 60 + 30 = 1050 minutes.
    EXPECT_EQ(TimeSpan::TryParse("6"), TimeSpan::FromDays(6));
    for (const char *text : {"", "24:00", "1:60", "1:2:3:4", "x", "1.5", "99999999999"})
        EXPECT_EQ(TimeSpan::TryParse(text), std::nullopt) << text;
    EXPECT_THROW(TimeSpan::Parse("soon"), FormatError);
}

TEST(DateTime, KnowsTheCalendar) {
    const DateTime leapDay(2024, 2, 29, 23, 59, 58, 997);
    EXPECT_EQ(leapDay.Year(), 2024);
    EXPECT_EQ(leapDay.Month(), 2);
    EXPECT_EQ(leapDay.Day(), 29);
    EXPECT_EQ(leapDay.DayOfYear(), 60);
    EXPECT_EQ(leapDay.DayOfWeek(), DayOfWeek::Thursday);
    EXPECT_EQ(leapDay.Second(), 58);
    EXPECT_EQ(leapDay.Millisecond(), 997);
    EXPECT_EQ(leapDay.AddYears(1).Date(), DateTime(2025, 2, 28));
    // Eleven months back is February 2023, which has no 31st, so the day is lowered to the month's
    // last, the 28th.
    EXPECT_EQ(DateTime(2024, 1, 31).AddMonths(-11), DateTime(2023, 2, 28));
    EXPECT_EQ(DateTime::MaxValue().Date(), DateTime(9999, 12, 31));
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::UnixEpochTicks);
    EXPECT_THROW(DateTime(2023, 2, 29), OutOfRangeError);
    EXPECT_THROW(DateTime(2023, 1, 1, 24, 0), OutOfRangeError);
    EXPECT_THROW(DateTime() - TimeSpan::FromTicks(1), OutOfRangeError);
    // 2^38 seconds are about 8,710 years, which would lead past the year 9999.
    EXPECT_THROW(DateTime::FromUnixSeconds(int64_t(1) << 38), OutOfRangeError);
}

TEST(DateTime, ConvertsUnixTimes) {
    EXPECT_EQ(DateTime::FromUnixMilliseconds(1'700'000'000'123), DateTime(2023, 11, 14, 22, 13, 20, 123));
    EXPECT_EQ(DateTime::FromUnixSeconds(-1).UnixMilliseconds(), -1000);
    const DateTime halfBefore = DateTime(1970, 1, 1) - TimeSpan::FromMilliseconds(0.5);
    // Cut towards zero, not rounded down: half a millisecond before the epoch gives 0 rather than
    // -1.
    EXPECT_EQ(halfBefore.UnixMilliseconds(), 0);
}

TEST(DateTime, WritesByPattern) {
    // The zone given here decides what ToLocal means further down: New York is four hours behind
    // UTC in July, so 18:04 becomes 14:04.
    const ManualClock clock(DateTime(2024, 7, 1), *TimeZone::Find("America/New_York"));
    const DateTime time = DateTime(2024, 7, 5, 18, 4, 9, 70, DateTimeKind::Utc);
    // F drops trailing zeros where f keeps them, so 70 milliseconds are "07" by FFF and "070" by
    // fff. The percent sign lets a single letter count as a custom pattern, and a backslash or
    // quotes make letters literal.
    const std::pair<const char *, const char *> cases[]{
        {"yyyy-MM-dd'T'HH:mm:ss'Z'", "2024-07-05T18:04:09Z"},
        {"yyyy-MM-dd_hh-mm-ss", "2024-07-05_06-04-09"},
        {"yyyy-MM-dd HH:mm:ss.fff", "2024-07-05 18:04:09.070"},
        {"MM/dd/yy", "07/05/24"},
        {"dddd, dd-MMM-yy HH:mm:ss G\\MT", "Friday, 05-Jul-24 18:04:09 GMT"},
        {"s.FFF %h", "9.07 6"},
        {"%d", "5"},
        {"O", "2024-07-05T18:04:09.0700000Z"},
        {"r", "Fri, 05 Jul 2024 18:04:09 GMT"},
        {"", "7/5/2024 6:04:09 PM"},
    };
    for (const auto &[pattern, text] : cases)
        EXPECT_EQ(ToText(time, pattern), text);
    EXPECT_EQ(ToText(time.ToLocal(), "O"), "2024-07-05T14:04:09.0700000-04:00");
    EXPECT_EQ(ToText(time.WithKind(DateTimeKind::Unspecified), "O"), "2024-07-05T18:04:09.0700000");
    EXPECT_THROW(ToText(time, "Q"), FormatError);
}

TEST(DateTime, ReadsTheUsualForms) {
    const ManualClock clock(DateTime(2024, 7, 1), *TimeZone::Find("America/New_York"));
    struct Case {
        const char *text;
        DateTime time;
        DateTimeKind kind;
    };
    const DateTime minute(2024, 1, 31, 18, 5);
    // An offset in the text is turned into local time: 18:05 at +01:00 is 17:05 UTC, which is
    // 12:05 in New York in January, six hours less than written. Of a long fraction seven digits
    // count, so .0000001234 is one tick.
    const Case cases[]{
        {"2024-01-31", minute.Date(), DateTimeKind::Unspecified},
        {"2024-01-31T18:05:00Z", minute, DateTimeKind::Utc},
        {"2024-01-31T18:05:00.0000001234", minute + TimeSpan::FromTicks(1), DateTimeKind::Unspecified},
        {"2024-01-31T18:05:00+01:00", minute.AddHours(-6), DateTimeKind::Local},
        {" 2024/1/31 18:05:00 ", minute, DateTimeKind::Unspecified},
        {"1/31/2024 6:05 PM", minute, DateTimeKind::Unspecified},
        {"31 Jan 2024", minute.Date(), DateTimeKind::Unspecified},
        {"Wed, 31 Jan 2024 18:05:00 GMT", minute, DateTimeKind::Utc},
        {"Wednesday, 31-Jan-24 18:05:00 GMT", minute, DateTimeKind::Utc},
        {"Wed Jan 31 18:05:00 2024", minute, DateTimeKind::Unspecified},
    };
    for (const Case &each : cases) {
        const auto time = DateTime::TryParse(each.text);
        ASSERT_TRUE(time) << each.text;
        // Equality leaves the kind out, as Utc and Unspecified rows both equal the same minute, so
        // the kind needs its own check.
        EXPECT_EQ(*time, each.time) << each.text << " gives " << ToText(*time, "O");
        EXPECT_EQ(time->Kind(), each.kind) << each.text;
    }
    for (const char *text :
         {"", "soon", "2024-02-30", "2024-01-31T25:00:00", "2024-01-31 13:05 PM", "2024-01-31x", "18:05"})
        EXPECT_EQ(DateTime::TryParse(text), std::nullopt) << text;
    EXPECT_THROW(DateTime::Parse("never"), FormatError);
}

TEST(DateTime, ReadsByPatterns) {
    const std::initializer_list<std::string_view> patterns{"r", "dddd, dd-MMM-yy HH:mm:ss G\\MT",
                                                           "ddd MMM d HH:mm:ss yyyy"};
    for (const char *text :
         {"Sun, 06 Nov 1994 08:49:37 GMT", "Sunday, 06-Nov-94 08:49:37 GMT", " Sun Nov  6 08:49:37 1994"})
        EXPECT_EQ(DateTime::TryParse(text, patterns), DateTime(1994, 11, 6, 8, 49, 37)) << text;
    EXPECT_EQ(DateTime::TryParse("1994-11-06", patterns), std::nullopt);
}

TEST(TimeZone, FollowsDaylightSaving) {
    const TimeZone zone = *TimeZone::Find("America/New_York");
    const DateTime winter(2024, 1, 15, 12, 0);
    const DateTime summer(2024, 7, 15, 12, 0);
    EXPECT_EQ(zone.OffsetAt(winter), TimeSpan::FromHours(-5));
    EXPECT_EQ(zone.OffsetAt(summer), TimeSpan::FromHours(-4));
    EXPECT_EQ(zone.BaseOffset(), TimeSpan::FromHours(-5));
    EXPECT_TRUE(zone.IsDaylightSaving(summer));
    EXPECT_EQ(zone.NameAt(summer), "Eastern Daylight Time");
    EXPECT_EQ(zone.ToUtc(zone.ToLocal(summer)), summer);
    // The clocks jumped from 2:00 to 3:00, and in autumn showed 1:30 twice.
    EXPECT_EQ(zone.ToUtc(DateTime(2024, 3, 10, 2, 30)), DateTime(2024, 3, 10, 7, 30));
    // In both cases the base offset of -5 hours applies. The skipped 2:30 gives 7:30 UTC, and the
    // doubled 1:30 gives 6:30, its second showing; the first was at 5:30.
    EXPECT_EQ(zone.ToUtc(DateTime(2024, 11, 3, 1, 30)), DateTime(2024, 11, 3, 6, 30));
    EXPECT_EQ(TimeZone::Find("Nowhere/Land"), std::nullopt);
    EXPECT_EQ(TimeZone().Id(), "UTC");
}

TEST(ServersTime, GoesOnByTheRunTimeWhateverTheDeviceShows) {
    ManualClock clock(DateTime(2024, 1, 31));
    std::vector<TimeSpan> ahead;
    ServersTime::BecameKnown().Add([&](TimeSpan span) { ahead.push_back(span); });
    EXPECT_FALSE(ServersTime::IsKnown());
    EXPECT_EQ(ServersTime::Now(), DateTime(2024, 1, 31));
    const int64_t end = DateTime(2024, 1, 2).UnixMilliseconds();
    EXPECT_EQ(MillisecondsLeft(end), 1000) << "nothing is over yet";
    EXPECT_EQ(TimeSince(5, 3), -2) << "it may be the present clock that is wrong";

    // The device shows January 31, so the listener is told -30 days, the server's time less the
    // device's. One day is now left until the end, which had seemed long past.
    ServersTime::Hear(DateTime(2024, 1, 1));
    EXPECT_TRUE(ServersTime::IsKnown());
    EXPECT_EQ(MillisecondsLeft(end), 86'400'000);
    EXPECT_EQ(TimeSince(3, 5), 2);
    EXPECT_GT(TimeSince(5, 3), 1'000'000'000'000) << "dated by a clock that was ahead";
    const int64_t now = DateTime(2024, 1, 1).UnixSeconds();
    // The start was noted by the device's clock, and adding the -30 days brings it to a minute
    // before now. Without a shift, in the next line, it would lie in the future and is lowered to
    // now.
    EXPECT_EQ(SettledStart(now + 30 * 86'400 - 60, ahead.at(0)), now - 60) << "begun a minute ago";
    EXPECT_EQ(SettledStart(now + 30 * 86'400, TimeSpan()), now) << "an earlier run had the wrong clock, too";
    clock.Advance(TimeSpan::FromMinutes(1));
    clock.SetUtcNow(DateTime(2030, 1, 1));
    EXPECT_EQ(ServersTime::Now(), DateTime(2024, 1, 1, 0, 1));

    // A difference of four seconds is ignored, while the full minute heard next is taken over.
    // Neither calls the listener again, so it has one entry in the end.
    ServersTime::Hear(DateTime(2024, 1, 1, 0, 1, 4));
    EXPECT_EQ(ServersTime::Now(), DateTime(2024, 1, 1, 0, 1)) << "no countdown trembles";
    ServersTime::Hear(DateTime(2024, 1, 1, 0, 2));
    EXPECT_EQ(ServersTime::Now(), DateTime(2024, 1, 1, 0, 2));
    EXPECT_EQ(ahead, std::vector{TimeSpan::FromDays(-30)});
}

TEST(ServersTime, NothingHasRunForLongerByAClockThatWasSetRight) {
    ManualClock clock(DateTime(2023, 12, 28));
    const int64_t begun = ServersTime::Now().UnixSeconds();
    // One minute of run time passes before the device's clock leaps four days ahead. The settled
    // start must lie those 60 seconds back, not four days.
    clock.Advance(TimeSpan::FromMinutes(1));
    clock.SetUtcNow(DateTime(2024, 1, 1));
    TimeSpan ahead;
    ServersTime::BecameKnown().Add([&](TimeSpan span) { ahead = span; });
    ServersTime::Hear(DateTime(2024, 1, 1));
    EXPECT_EQ(SettledStart(begun, ahead), DateTime(2024, 1, 1).UnixSeconds() - 60);
}

TEST(EarlyStart, IsNoEarlierInALaterRunThanWhatHadPassedForCertain) {
    const DateTime heard(2024, 1, 5);
    ManualClock clock(heard);
    LastHeardTime::Restore(heard.UnixMilliseconds());
    struct Case {
        // The start is kept between the time last heard before it and the time heard afterwards,
        // 24 hours later. A clock 96 hours behind is raised to 0, one 2 hours ahead stands, and
        // one 72 hours ahead is lowered to 24.
        int hoursOff, settledHours;
        int64_t start = 0, startedAfter = 0;
    } cases[]{{-96, 0}, {2, 2}, {72, 24}};
    for (Case &each : cases) {
        clock.SetUtcNow(heard.AddHours(each.hoursOff));
        each.start = ServersTime::Now().UnixSeconds();
        // Begin must be asked before the next Hear, since its result goes with the start into
        // Settled, which is called on a new EarlyStart as in a later run.
        each.startedAfter = EarlyStart().Begin();
    }
    ServersTime::Hear(heard.AddDays(1));
    for (const Case &each : cases)
        EXPECT_EQ(EarlyStart().Settled(each.start, each.startedAfter, TimeSpan()),
                  heard.AddHours(each.settledHours).UnixSeconds());
}

TEST(Clock, CanBeReplaced) {
    {
        ManualClock clock(DateTime(2024, 1, 1, 3, 0), *TimeZone::Find("America/New_York"));
        clock.Advance(TimeSpan::FromSeconds(90));
        EXPECT_EQ(DateTime::UtcNow(), DateTime(2024, 1, 1, 3, 1, 30));
        // It is 22:01 on the evening before in New York, five hours behind UTC, and Today goes by
        // the local date.
        EXPECT_EQ(DateTime::Today(), DateTime(2023, 12, 31));
        // Setting the clock leaves the run time alone, so Monotonic still gives the 90 seconds
        // advanced above.
        clock.SetUtcNow(DateTime(2030, 1, 1));
        EXPECT_EQ(Clock::Current().Monotonic(), TimeSpan::FromSeconds(90));
        EXPECT_EQ(Clock::Current().UnixMilliseconds(), 1'893'456'000'000);
    }
    EXPECT_EQ(&Clock::Current(), &Clock::Machine());
    EXPECT_GT(DateTime::UtcNow(), DateTime(2024, 1, 1));
}
