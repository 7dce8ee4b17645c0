#pragma once

#include "Foundation/Time.h"

#include <array>

// The calendar arithmetic of recurrence rules. Functions that set a month, week or day keep the time of day.
namespace gs::quest::CalendarUtils {

inline constexpr int64_t UnixEpochTicks = DateTime::UnixEpochTicks;
inline constexpr int64_t TicksPerMillisecond = TimeSpan::TicksPerMillisecond;
inline constexpr int MAX_WEEKS_PER_YEAR = 53;
inline constexpr int DAYS_PER_WEEK = 7;
inline constexpr int HOURS_PER_DAY = 24;
inline constexpr int MS_PER_DAY = 86'400'000;
inline constexpr int MAX_DAYS_PER_YEAR = 366;
inline constexpr int MAX_DAYS_PER_MONTH = 31;
// To a rule, February has 28 days in every year.
inline constexpr std::array<int, 12> Monthdays = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
inline constexpr std::array<int, 12> Yeardays = {31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334, 365};

inline bool isLeapYear(int year) { return DateTime::IsLeapYear(year); }
inline DateTime CopyDate(const DateTime &date) { return date.WithKind(DateTimeKind::Unspecified); }

// Turns a number that may count from the end (-1 is the last) into one that counts from the start. Throws a
// DateTimeError for 0, and for a number that no year or month has.
int GetAbsYearDay(const DateTime &date, int yearDay);
int GetAbsMonthDay(const DateTime &date, int monthDay);
int GetAbsWeekNo(const DateTime &date, int weekNo, DayOfWeek weekStart);

// The number of days, 0 to 6, from one weekday to the next occurrence of the other.
inline int DaysBetween(DayOfWeek from, DayOfWeek to) { return (int(to) - int(from) + DAYS_PER_WEEK) % DAYS_PER_WEEK; }
// The number of the week that the date is in. The week with 1 January is week 1, even for its days in December.
int WeekOfYear(const DateTime &date, DayOfWeek weekStart);

DateTime SetWeekNo(const DateTime &date, int weekNo, DayOfWeek weekStart);
DateTime SetYearDay(const DateTime &date, int yearDay);
DateTime SetMonth(const DateTime &date, int month);

// Ignores the date's kind: local time counts as if it were UTC.
inline int64_t EpochMilliseconds(const DateTime &date) { return (date.Ticks() - UnixEpochTicks) / TicksPerMillisecond; }
inline DateTime UTCDateTimeFromUnixTimestamp(int64_t milliseconds) {
    return DateTime::FromUnixMilliseconds(milliseconds);
}
// Returns the time in the device's zone.
inline DateTime DateTimeFromUnixTimestamp(int64_t milliseconds) {
    return UTCDateTimeFromUnixTimestamp(milliseconds).ToLocal();
}

}
