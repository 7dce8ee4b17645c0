/*
 * Checks how recurrence rules are expanded into dates and how the occurrence running at a given
 * moment is found. Rules are written as short JSON, parsed into a RecurrencePattern and expanded
 * by Recurrence::Evaluate; InRecurrence then searches the resulting dates. The expected dates come
 * from a Python script or from the tables in the tests, and bad rules are recognised by what they
 * leave in the log.
 */
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/quest/QuestTree.h"
#include "GameServices/quest/recurrence/DateTimeError.h"
#include "GameServices/quest/recurrence/Recurrence.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::quest {

namespace {

// Format turns the doubled braces into single ones around parts, so callers leave out the outer
// braces.
RecurrencePattern PatternOf(std::string_view parts) { return RecurrencePattern(QuestTree(Format("{{{0}}}", parts))); }

std::string DatesText(const std::vector<DateTime> &dates, std::string_view form) {
    std::vector<std::string> texts;
    for (const DateTime &date : dates)
        texts.push_back(ToText(date, form));
    return Join(" ", texts);
}

struct RecurrenceTest : testing::Test {
    ManualClock clock;
    RecordedLog log;
};

}

TEST_F(RecurrenceTest, AgreesWithDateutil) {
    std::string answer;
    // The path is relative, so the test has to run from the directory that holds tests.
    FILE *judge = popen("/usr/bin/python3 tests/GameServices/quest/recurrence-judge.py", "r");
    // character is an int because EOF must differ from every char value.
    for (int character; (character = fgetc(judge)) != EOF;)
        answer += char(character);
    // The exit status tells a script that failed from one that merely answered little.
    ASSERT_EQ(pclose(judge), 0);

    const List cases = Json::Parse(answer).AsList();
    ASSERT_GT(cases.Count(), 500u);
    for (const Value &entry : cases) {
        const Dictionary judged = entry.AsDictionary();
        const List ours;
        for (const DateTime &date : Recurrence::Evaluate(RecurrencePattern(judged["rule"].AsDictionary()), 0).dates)
            ours.Add(ToText(date, "yyyy/MM/dd HH:mm:ss"));
        ASSERT_EQ(Json::Stringify(ours), Json::Stringify(judged["dates"])) << Json::Stringify(judged["rule"]);
    }
}

TEST_F(RecurrenceTest, ExpandsWhatTheJudgeDoesNotCover) {
    // From January 31 the monthly rule moves to February 29 and goes on from the 29th. byDay and
    // byMonthDay must both hold, which leaves Fridays the 13th. Day -31 exists only in months of
    // 31 days and is their first. With weeks from Sunday, January 7 falls in the week that
    // interval 2 skips, so January 14 follows January 2. until is inclusive, and a huge interval
    // leaves just the start.
    const std::pair<const char *, const char *> cases[] = {
        {R"(start: "2024/01/31", freq: "monthly", count: 3)", "240131 240229 240329"},
        {R"(start: "2024/01/01", freq: "MONTHLY", count: 2, byDay: ["FR"], byMonthDay: [13])", "240913 241213"},
        {R"(start: "2024/01/01", freq: "MONTHLY", count: 3, byMonthDay: [-31])", "240101 240301 240501"},
        {R"(start: "2024/01/01", freq: "YEARLY", count: 1, byMonth: [2], byMonthDay: [29])", ""},
        {R"(start: "2024/01/01", freq: "YEARLY", count: 3, byYearDay: [-1, 60])", "240229 241231 250301"},
        {R"(start: "2024/01/01", freq: "YEARLY", count: 2, byWeekNo: [20], byDay: ["TH"])", "240516 250515"},
        {R"(start: "2024/01/01", freq: "YEARLY", count: 2, byDay: ["-1TU"])", "241231 251230"},
        {R"(start: "2024/01/02", freq: "WEEKLY", count: 3, interval: 2, wkst: "SU", byDay: ["TU", "SU"])",
         "240102 240114 240116"},
        {R"(start: "2024/01/01", freq: "DAILY", until: "2024/01/03")", "240101 240102 240103"},
        {R"(start: "2024/01/01", freq: "DAILY", count: 0)", ""},
        {R"(start: "2024/01/01", freq: "DAILY", interval: 3, count: -1)", "240101 240104 240107"},
        {R"(start: "2024/01/01", freq: "YEARLY", interval: 1e30, count: 5)", "240101"},
    };
    for (const auto &[rule, dates] : cases)
        EXPECT_EQ(DatesText(Recurrence::Evaluate(PatternOf(rule)).dates, "yyMMdd"), dates) << rule;
    // 06:30:05 on January 1 lies before the start at 09:00, so the first hit is 18:30:05. The
    // times come out in order although 18 is listed before 6.
    const auto times = PatternOf(R"(start: "2024/01/01 09:00:00", freq: "DAILY", count: 3, byHour: [18, 6],
                                    byMinute: [30], bySecond: [5])");
    EXPECT_EQ(DatesText(Recurrence::Evaluate(times).dates, "d@HHmmss"), "1@183005 2@063005 2@183005");
    EXPECT_THAT(log.Take(), testing::IsEmpty());

    RecurrencePattern huge = PatternOf(R"(start: "2024/01/01", freq: "DAILY", count: 1)");
    // 3000 times 3000 combinations are refused with an exception instead of being expanded.
    huge.byMonthDay = huge.byHour = std::vector(3000, 1);
    EXPECT_THROW(Recurrence::Evaluate(huge), DateTimeError);
}

TEST_F(RecurrenceTest, FindsTheRunningOccurrenceInTheZoneOfTheRule) {
    clock.SetZone(*TimeZone::Find("Asia/Tokyo"));
    const auto daily = PatternOf(R"(start: "2024/01/01 00:00:00", freq: "DAILY", count: -1, duration: "1:0:0:0")");
    // In Los Angeles it is 19:00 on January 9, so the running day began at 08:00 UTC. The offset
    // and the zone name must agree, although the device is in Tokyo.
    const DateTime now(2024, 1, 10, 3, 0, 0, 0, DateTimeKind::Utc);
    for (const auto &results :
         {Recurrence::Evaluate(daily, -480, now), Recurrence::Evaluate(daily, "America/Los_Angeles", now.ToLocal())}) {
        // Counted from January 1, even though the list holds just eight dates.
        EXPECT_EQ(results.recurrenceCount, 9);
        EXPECT_EQ(results.dates.size(), 8u);
        EXPECT_EQ(Recurrence::InRecurrence(now, results.dates, daily.duration).value().UnixMilliseconds(),
                  1704787200000);
    }
    EXPECT_EQ(Recurrence::Evaluate(daily, "Nowhere/Known", now).dates.front(), DateTime(2024, 1, 10));

    // A month and two days from January 31 end on March 2, and the end itself still counts. A
    // duration of seven parts matches nothing.
    const std::vector starts{DateTime(2024, 1, 31)};
    EXPECT_TRUE(Recurrence::InRecurrence(DateTime(2024, 3, 2), starts, Duration("1:2:0:0:0")));
    EXPECT_FALSE(Recurrence::InRecurrence(DateTime(2024, 3, 2, 0, 0, 1), starts, Duration("1:2:0:0:0")));
    EXPECT_FALSE(Recurrence::InRecurrence(DateTime(2024, 1, 31, 0, 0, 1), starts, Duration("1:2:3:4:5:6:7")));
}

TEST_F(RecurrenceTest, OneFollowsTheOtherAlsoInTheNightInWhichTheClocksGoBack) {
    clock.SetZone(*TimeZone::Find("America/New_York"));
    const auto daily = PatternOf(R"(start: "2027/11/01 18:00:00", freq: "DAILY", count: -1, duration: "1:0:0:0")");
    const DateTime first(2027, 11, 6, 18, 0, 0, 0, DateTimeKind::Utc);
    const std::vector<DateTime> starts = Recurrence::Evaluate(daily, 0, first).dates;
    // The clocks go back on November 7 at 06:00 UTC, within these 48 hours. hour / 24 picks the
    // first start for 0 to 23 and the next one for 24 to 47.
    for (int hour = 0; hour < 48; ++hour)
        EXPECT_EQ(Recurrence::InRecurrence(first.AddHours(hour + 0.5), starts, daily.duration),
                  first.AddDays(hour / 24))
            << hour;
}

TEST_F(RecurrenceTest, ABadRuleIsInvalidAndABadEntryLeftOut) {
    const std::pair<const char *, const char *> cases[] = {
        {R"(start: 1, freq: "DAILY", count: 1)", "'start' rule part"},
        {R"(start: "soon", freq: "DAILY", count: 1)", "Date string soon"},
        {R"(start: "2024/01/01", freq: "DAILY", count: -5)", "either a 'count' or 'until'"},
        {R"(start: "2024/01/01", freq: "DAILY", count: "1")", "'count' MUST be an int"},
        {R"(start: "2024/01/01", freq: "DAILY", count: 1, byHour: 1)", "defined as an Array"},
        {R"(start: "2024/01/01", freq: "often", count: 1)", "rule part 'OFTEN'"},
    };
    for (const auto &[rule, warning] : cases) {
        EXPECT_THAT(Recurrence::Evaluate(PatternOf(rule)).dates, testing::IsEmpty()) << rule;
        EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr(warning)));
    }

    const auto pattern = PatternOf(R"(start: "2024/01/01", freq: "WEEKLY", count: 1, wkst: "XX",
        byMonth: [0, 13, -5, 5, "x"], byMonthDay: [-31], byDay: ["MO", "+2TU", "2tu", "xFR", 3])");
    EXPECT_TRUE(pattern.valid);
    EXPECT_THAT(pattern.byMonth, testing::ElementsAre(5));
    EXPECT_THAT(pattern.byMonthDay, testing::ElementsAre(-31));
    EXPECT_THAT(pattern.byDay, testing::ElementsAre(WeekDay::MO, WeekDay("TU", 2)));
    // One entry for wkst, four for byMonth (0, 13, -5 and "x") and three for byDay ("2tu", "xFR"
    // and 3).
    EXPECT_EQ(log.Take().size(), 8u);
}

}
