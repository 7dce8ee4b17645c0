#include "Engine/Utilities/TimeFormat.h"

#include "Engine/EngineFixture.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Norvex {

namespace {

// Translates keys to short texts to keep the tests readable: "hours_left" to "HL".
struct Words : ITranslationService {
    // An unknown key comes back unchanged, so it can be read in the expected texts.
    std::string Translate(std::string_view key) override {
        const std::map<std::string_view, std::string> words{{"hours_left", "HL"},          {"minutes_left", "ML"},
                                                            {"seconds_left", "SL"},        {"dayAbbreviationES", "d"},
                                                            {"hourAbbreviationES", "h"},   {"minAbbreviationES", "m"},
                                                            {"secAbbreviationES", "s"},    {"hour_abbreviation", "Ha"},
                                                            {"minute_abbreviation", "Ma"}, {"day_abbreviation", "Da"}};
        const auto word = words.find(key);
        return word == words.end() ? std::string(key) : word->second;
    }
    // Shows just the first argument, in brackets: "all_x_days" with 3 becomes "all_x_days(3)".
    std::string TranslateWith(std::string_view key, std::span<const FormatArgument> arguments) override {
        return Translate(key) + (arguments.empty() ? "" : "(" + arguments[0].Write("") + ")");
    }
};

class TimeFormatTest : public EngineTest {
protected:
    // Runs before each test's body, so the translator is in place for the first text.
    TimeFormatTest() { services.BindInstance<ITranslationService>(std::make_shared<Words>()); }
};

}

TEST_F(TimeFormatTest, WritesEveryStyle) {
    // Must come before the cases, whose texts are made while the array is being filled.
    ServersTime::Hear(clock.UtcNow());
    using F = TimeFormat;
    constexpr int64_t day = 86'400'000;
    struct Case {
        std::string text;
        std::string expected;
    };
    // Styles differ at their edges. Time left rounds down, so 119'999 ms is 119 seconds, while the
    // standardized style rounds 500 ms up to 1s. It also keeps exactly one day as 24h and writes
    // days beyond that, leaving out a zero second unit: 90'000'000 ms is 25 hours, or "1d 1h".
    // With minute precision whole hours drop out: 2 * 3600 + 303 seconds leaves 303, or "05:03". A
    // cutoff of 3 days lets two days appear as 48:00:00.
    const Case cases[] = {
        {F::MillisecondsToTimeLeftString(119'999), "119 SL"},
        {F::MillisecondsToTimeLeftString(2 * day - 1), "47 HL"},
        {F::MillisecondsToTimeLeftString(2 * day), "days_left_with_numbers(2)"},
        {F::MillisecondsToHumanReadable(0), "multiple_events_expired"},
        {F::SecondsToHumanReadable(59 * 60 + 5), "59:05"},
        {F::SecondsToHumanReadable(25 * 3600 + 62), "25:01:02"},
        {F::SecondsToHumanReadable(2 * 86400), "days_left_with_numbers(2)"},
        {F::SecondsToHumanReadable(2 * 3600 + 303, TimePrecision::Minutes), "05:03"},
        {F::SecondsToHumanReadable(7, TimePrecision::Seconds), "07"},
        {F::FormattedTimeUnderDayCutoffFromMS(2 * day, 3), "48:00:00"},
        {F::MillisecondsToJustDays(day), "all_1_day"},
        {F::MillisecondsToJustDays(3 * day), "all_x_days(3)"},
        {F::MillisecondsToStandardizedHumanReadable(0), "0s"},
        {F::MillisecondsToStandardizedHumanReadable(500), "1s"},
        {F::MillisecondsToStandardizedHumanReadable(60'000), "1m"},
        {F::MillisecondsToStandardizedHumanReadable(61'000), "1m 1s"},
        {F::MillisecondsToStandardizedHumanReadable(3'600'000), "1h"},
        {F::MillisecondsToStandardizedHumanReadable(day), "24h"},
        {F::MillisecondsToStandardizedHumanReadable(day + 1), "1d"},
        {F::MillisecondsToStandardizedHumanReadable(90'000'000), "1d 1h"},
        {F::SecondsToStdHumanReadableWithEnded(0), "all_ended_allcaps"},
        {F::MinsOrHoursOrDaysToStandardizedHumanReadable(1440), "24h"},
        {F::MinsOrHoursOrDaysToStandardizedHumanReadable(1441), "1d"},
        {F::MinsOrHoursOrDaysToHumanReadable(59), "59Ma"},
        {F::SecondsToHoursAndMinutesHumanReadable(3659), "hour_non_abbreviation(1)"},
        {F::SecondsToHoursAndMinutesHumanReadable(3660), "1Ha 1Ma"},
        {F::MinutesOrHoursTranslated(60), "minute_non_abbreviation(60)"},
        {F::MinutesOrHoursTranslated(119), "hour_non_abbreviation(1)"},
    };
    for (const Case &checked : cases)
        EXPECT_EQ(checked.text, checked.expected);
}

// Until the servers have told the time, countdowns that have ended by the device's clock stay at their last second.
TEST_F(TimeFormatTest, NothingSaysThatItHasEndedBeforeTheServersHaveToldTheTime) {
    // Formats anew on each call, so the same durations can be compared as the connection and the
    // servers' time change.
    const auto texts = [] {
        using F = TimeFormat;
        return std::vector{F::MillisecondsToTimeLeftString(1000), F::MillisecondsToHumanReadable(1000),
                           F::SecondsToHumanReadable(1), F::MillisecondsToStdHumanReadableWithEnded(1000)};
    };
    // Holds only while ServersTime has heard nothing, so Hear has to stay below this.
    EXPECT_EQ(texts(), std::vector<std::string>(4, "time_offline"));
    struct Online : IConnectionService {
        bool Connected() const override { return true; }
        // Leaves the callback uncalled, so being connected doesn't bring the servers' time with
        // it.
        void Ping(StatusCallback) override {}
    };
    services.BindInstance<IConnectionService>(std::make_shared<Online>());
    // Connected but still waiting for the time, the texts change from offline to an ellipsis.
    EXPECT_EQ(texts(), std::vector<std::string>(4, "…"));
    ServersTime::Hear(clock.UtcNow());
    // One second picks the singular key "seconds_left_1", which the translator doesn't know and
    // returns as it is.
    EXPECT_EQ(texts(), (std::vector<std::string>{"1 seconds_left_1", "00:01", "00:01", "1s"}));
}

TEST_F(TimeFormatTest, TheCachedTimeStandsStillWithinAFrameOnly) {
    const int64_t now = TimeFormat::NowCached();
    clock.Advance(TimeSpan::FromSeconds(5));
    EXPECT_EQ(TimeFormat::NowCached(), now);
    // The cached value is in seconds and is renewed with the next frame, so the five seconds show
    // from here on.
    Step();
    EXPECT_EQ(TimeFormat::NowCached(), now + 5);
}

TEST(DateTimeUtil, TellsTheWallClockApartFromUtc) {
    // At 23:30 UTC it is 01:30 on 2 July in Berlin, two hours or 7200 seconds ahead, so the local
    // day is already the next one.
    ManualClock clock(DateTime(2024, 7, 1, 23, 30), *TimeZone::Find("Europe/Berlin"));
    EXPECT_EQ(DateTimeUtil::LocalTimestampSeconds() - DateTimeUtil::GetUnixTime(), 7200);
    EXPECT_EQ(DateTimeUtil::GetDateTimeOf(DateTimeUtil::GetUnixLocalTodayTime()), DateTime(2024, 7, 2));
    // In 1970 Berlin was one hour ahead of UTC.
    EXPECT_EQ(DateTimeUtil::LocalTotalSeconds(DateTime(1970, 1, 1, 2, 0)), 3600);
}

}
