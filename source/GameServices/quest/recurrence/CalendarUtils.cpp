/*
 * Resolves a rule's numbers against the year or month of a date, and moves dates by the difference
 * between the wanted number and their own.
 */
#include "GameServices/quest/recurrence/CalendarUtils.h"

#include "GameServices/quest/recurrence/DateTimeError.h"

namespace gs::quest::CalendarUtils {

namespace {

int DaysInYearOf(const DateTime &date) { return isLeapYear(date.Year()) ? 366 : 365; }

int Absolute(std::string_view what, int number, int most, int last) {
    if (number == 0 || number > most || number < -most)
        throw DateTimeError("{0} {1} is an invalid argument", what, number);
    // In a month of 30 days, -1 gives 30, but -31 gives 0: the result can lie below 1.
    return number > 0 ? number : number + last + 1;
}

}

int GetAbsYearDay(const DateTime &date, int yearDay) {
    return Absolute("Year day", yearDay, MAX_DAYS_PER_YEAR, DaysInYearOf(date));
}

int GetAbsMonthDay(const DateTime &date, int monthDay) {
    return Absolute("Month day", monthDay, MAX_DAYS_PER_MONTH, Monthdays[size_t(date.Month() - 1)]);
}

int GetAbsWeekNo(const DateTime &, int weekNo, DayOfWeek) {
    return Absolute("Week Number", weekNo, MAX_WEEKS_PER_YEAR, MAX_WEEKS_PER_YEAR);
}

int WeekOfYear(const DateTime &date, DayOfWeek weekStart) {
    // The day of the year on which the date's week ends. With weeks from Monday, Tuesday 30
    // December (day 364) gives 369, past 365, so that week holds 1 January.
    const int lastDayOfWeek = date.DayOfYear() - DaysBetween(weekStart, date.DayOfWeek()) + DAYS_PER_WEEK - 1;
    return lastDayOfWeek > DaysInYearOf(date) ? 1 : (lastDayOfWeek - 1) / DAYS_PER_WEEK + 1;
}

DateTime SetWeekNo(const DateTime &date, int weekNo, DayOfWeek weekStart) {
    return date.AddDays((weekNo - WeekOfYear(date, weekStart)) * DAYS_PER_WEEK);
}

DateTime SetYearDay(const DateTime &date, int yearDay) { return date.AddDays(yearDay - date.DayOfYear()); }

DateTime SetMonth(const DateTime &date, int month) { return date.AddMonths(month - date.Month()); }

}
