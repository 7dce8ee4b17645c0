#pragma once

#include "Foundation/Time.h"

namespace gs::quest {

// A day of the week in a recurrence rule: "MO" is every Monday of the period, "2TU" its second Tuesday, "-1FR" its last
// Friday.
class WeekDay {
public:
    static const WeekDay SU, MO, TU, WE, TH, FR, SA;

    // Without an offset, the text's own counts. A text that ends in no day's code throws.
    explicit WeekDay(std::string_view text, std::optional<int32_t> offset = std::nullopt);

    // The two letters.
    std::string_view GetDay() const;
    int32_t GetOffset() const { return offset; }
    bool operator==(const WeekDay &) const = default;

    static WeekDay getWeekDay(const DateTime &date) { return {date.DayOfWeek(), 0}; }
    // Calendar days go from Sunday, 0, to Saturday, 6.
    static std::optional<WeekDay> GetDay(int calendarDay);
    static int GetCalendarDay(const WeekDay &weekDay) { return int(weekDay.day); }
    // By the English name; any other is a DateTimeError.
    static int GetCalendarDay(std::string_view name);
    // By the two letters alone.
    static std::optional<DayOfWeek> FromCode(std::string_view code);

private:
    constexpr WeekDay(DayOfWeek day, int32_t offset) : day(day), offset(offset) {}

    DayOfWeek day;
    int32_t offset;
};

}
