#pragma once

#include "Foundation/Time.h"

namespace gs::quest {

// A day of the week in a recurrence rule: "MO" is every Monday of the period, "2TU" its second Tuesday, "-1FR" its last
// Friday.
class WeekDay {
public:
    static const WeekDay SU, MO, TU, WE, TH, FR, SA;

    // Reads "2TU" as Tuesday with the offset 2, unless another offset is given. A text that doesn't end in a day's code
    // throws.
    explicit WeekDay(std::string_view text, std::optional<int32_t> offset = std::nullopt);

    // The two letters of the day.
    std::string_view GetDay() const;
    int32_t GetOffset() const { return offset; }
    bool operator==(const WeekDay &) const = default;

    static WeekDay getWeekDay(const DateTime &date) { return {date.DayOfWeek(), 0}; }
    // Calendar days go from Sunday, 0, to Saturday, 6.
    static std::optional<WeekDay> GetDay(int calendarDay);
    static int GetCalendarDay(const WeekDay &weekDay) { return int(weekDay.day); }
    // Takes the English name of the day. Any other text throws a DateTimeError.
    static int GetCalendarDay(std::string_view name);
    // Takes only the two letters of the day; returns nullopt for any other text.
    static std::optional<DayOfWeek> FromCode(std::string_view code);

private:
    constexpr WeekDay(DayOfWeek day, int32_t offset) : day(day), offset(offset) {}

    DayOfWeek day;
    int32_t offset;
};

}
