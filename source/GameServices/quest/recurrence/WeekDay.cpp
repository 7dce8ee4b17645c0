/*
 * Reads week days such as "-1FR" and converts between two-letter codes, English names and calendar
 * numbers. All the lookups by text search one of two tables, where the position of a text is the
 * number of its day. The constructor splits its text into an ordinal and a code, and relies on
 * FromCode to reject unknown codes.
 */
#include "GameServices/quest/recurrence/WeekDay.h"

#include "GameServices/quest/recurrence/DateTimeError.h"

namespace gs::quest {

namespace {

// The order must follow DayOfWeek, from Sunday at 0, because positions are cast to days and days
// are used as indices.
constexpr std::string_view dayCodes[] = {"SU", "MO", "TU", "WE", "TH", "FR", "SA"};
constexpr std::string_view dayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

// The comparison is exact, so "mo" doesn't match "MO".
std::optional<DayOfWeek> DayAmong(std::span<const std::string_view> texts, std::string_view text) {
    const auto found = std::ranges::find(texts, text);
    return found == texts.end() ? std::nullopt : std::optional(DayOfWeek(found - texts.begin()));
}

}

// These are initialized at compile time, so static objects in other files can use them during
// their own initialization.
constinit const WeekDay WeekDay::SU{DayOfWeek::Sunday, 0};
constinit const WeekDay WeekDay::MO{DayOfWeek::Monday, 0};
constinit const WeekDay WeekDay::TU{DayOfWeek::Tuesday, 0};
constinit const WeekDay WeekDay::WE{DayOfWeek::Wednesday, 0};
constinit const WeekDay WeekDay::TH{DayOfWeek::Thursday, 0};
constinit const WeekDay WeekDay::FR{DayOfWeek::Friday, 0};
constinit const WeekDay WeekDay::SA{DayOfWeek::Saturday, 0};

WeekDay::WeekDay(std::string_view text, std::optional<int32_t> givenOffset) {
    // Everything before the last two characters is the ordinal: "-1FR" splits into "-1" and "FR".
    // A text shorter than two characters has no ordinal and fails as a code.
    const std::string_view ordinal = text.substr(0, text.size() < 2 ? 0 : text.size() - 2);
    const std::optional<DayOfWeek> named = FromCode(text.substr(ordinal.size()));
    if (!named)
        throw ArgumentError(Format("Day {0} is an invalid argument", text.substr(ordinal.size())));
    day = *named;
    // A given offset wins, and the ordinal is then not even parsed. Otherwise "2TU" gives 2, and a
    // bare "TU" gives 0.
    offset = givenOffset ? *givenOffset : ordinal.empty() ? 0 : Parse<int32_t>(ordinal);
}

std::string_view WeekDay::GetDay() const { return dayCodes[int(day)]; }

std::optional<WeekDay> WeekDay::GetDay(int calendarDay) {
    if (calendarDay < 0 || calendarDay > 6)
        return std::nullopt;
    return WeekDay(DayOfWeek(calendarDay), 0);
}

int WeekDay::GetCalendarDay(std::string_view name) {
    if (const std::optional<DayOfWeek> day = DayAmong(dayNames, name))
        return int(*day);
    throw DateTimeError("wrong weekdayName " + std::string(name));
}

std::optional<DayOfWeek> WeekDay::FromCode(std::string_view code) { return DayAmong(dayCodes, code); }

}
