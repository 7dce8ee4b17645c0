#pragma once

#include "GameServices/quest/recurrence/RecurrencePattern.h"

namespace gs::quest {

// Expands a rule into the starts of its occurrences. The current date is UTC unless its kind says local.
class RecurrenceEvaluator {
public:
    // More periods than this in a row without a date end an expansion.
    static constexpr int32_t maxIncrementCount = 1000;
    // For rules without "wkst".
    static constexpr DayOfWeek calendarWeekStartDay = DayOfWeek::Monday;
    // Of a rule without end, only the periods that begin within so many days of the current one are expanded.
    static constexpr int32_t maxDaysForInfinitePattern = 7;
    // An expansion that has to look at more dates than this is a DateTimeError.
    static constexpr int64_t maxCandidates = 4'000'000;

    struct Results {
        // Ascending, in UTC: local times repeat themselves in the night in which the clocks go back.
        std::vector<DateTime> dates;
        // How many occurrences began before the current date. A skipped period of a rule without end counts as one.
        int32_t recurrenceCount = 0;
    };

    // An unknown zone is UTC.
    static Results Evaluate(const RecurrencePattern &pattern, std::string_view timeZoneId,
                            std::optional<DateTime> currentDate = std::nullopt);
    static Results Evaluate(const RecurrencePattern &pattern, int32_t offsetMinutes,
                            std::optional<DateTime> currentDate = std::nullopt);
    // In the device's zone.
    static Results Evaluate(const RecurrencePattern &pattern);

private:
    using Dates = std::vector<DateTime>;

    // Its dates are readings of the rule's wall clock.
    RecurrenceEvaluator(const RecurrencePattern &pattern, std::optional<DateTime> now);
    static Results EvaluateCore(const RecurrencePattern &pattern, const TimeZone &zone, TimeSpan shift,
                                std::optional<DateTime> currentDate);

    void Expand();
    // Answers with the start of the current period, and counts those before it.
    DateTime SkipPastPeriods();
    void Keep(const Dates &candidates);
    bool IsPastUntil(const DateTime &date) const { return pattern.until != DateTime() && date > pattern.until; }
    bool IsCountReached() const { return pattern.count >= 0 && std::ssize(results.dates) >= pattern.count; }

    // None for months and years, whose length varies.
    std::optional<TimeSpan> PeriodLength() const;
    // None at the end of the calendar.
    std::optional<DateTime> Increment(const DateTime &date) const;

    Dates GetCandidates(const DateTime &date);
    // Replaces each date by its variants, one or more for each entry.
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
