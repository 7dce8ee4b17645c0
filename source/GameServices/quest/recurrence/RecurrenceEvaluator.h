#pragma once

#include "GameServices/quest/recurrence/RecurrencePattern.h"

namespace gs::quest {

// Expands a rule into the starts of its occurrences. The parameter currentDate is in UTC, unless its Kind() is Local.
class RecurrenceEvaluator {
public:
    // An expansion ends after this many periods in a row without a date.
    static constexpr int32_t maxIncrementCount = 1000;
    // The first day of the week for rules without "wkst".
    static constexpr DayOfWeek calendarWeekStartDay = DayOfWeek::Monday;
    // For a rule without end, only periods that begin within this many days of the current one are expanded.
    static constexpr int32_t maxDaysForInfinitePattern = 7;
    // An expansion that has to look at more dates than this throws a DateTimeError.
    static constexpr int64_t maxCandidates = 4'000'000;

    struct Results {
        // Ascending, in UTC: local times repeat themselves in the night in which the clocks go back.
        std::vector<DateTime> dates;
        // The number of occurrences that began before the current date. If the rule has no end, each earlier period,
        // such as a week, counts as one occurrence, even if it had several or none.
        int32_t recurrenceCount = 0;
    };

    // An unknown time zone counts as UTC.
    static Results Evaluate(const RecurrencePattern &pattern, std::string_view timeZoneId,
                            std::optional<DateTime> currentDate = std::nullopt);
    static Results Evaluate(const RecurrencePattern &pattern, int32_t offsetMinutes,
                            std::optional<DateTime> currentDate = std::nullopt);
    // For a rule in the device's time zone.
    static Results Evaluate(const RecurrencePattern &pattern);

private:
    using Dates = std::vector<DateTime>;

    // All dates in the evaluator are local times in the rule's zone.
    RecurrenceEvaluator(const RecurrencePattern &pattern, std::optional<DateTime> now);
    static Results EvaluateCore(const RecurrencePattern &pattern, const TimeZone &zone, TimeSpan shift,
                                std::optional<DateTime> currentDate);

    void Expand();
    // Returns the start of the current period, and counts the periods before it.
    DateTime SkipPastPeriods();
    void Keep(const Dates &candidates);
    bool IsPastUntil(const DateTime &date) const { return pattern.until != DateTime() && date > pattern.until; }
    bool IsCountReached() const { return pattern.count >= 0 && std::ssize(results.dates) >= pattern.count; }

    // Returns nullopt for months and years, whose length varies.
    std::optional<TimeSpan> PeriodLength() const;
    // Returns the start of the next period, or nullopt at the end of the calendar.
    std::optional<DateTime> Increment(const DateTime &date) const;

    Dates GetCandidates(const DateTime &date);
    // Replaces each date by variants, such as one for each hour of "byHour". addVariants adds those of one entry.
    template <typename Entry, typename AddVariants>
    void Vary(Dates &dates, const std::vector<Entry> &entries, AddVariants addVariants);
    Dates GetAbsWeekDays(const DateTime &date, const WeekDay &weekDay) const;
    void Spend(size_t candidates);

    const RecurrencePattern &pattern;
    const std::optional<DateTime> now;
    const DayOfWeek weekStart;
    Results results;
    int64_t candidatesLeft = maxCandidates;
};

}
