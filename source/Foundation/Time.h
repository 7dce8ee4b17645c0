#pragma once

#include "Foundation/Numbers.h"
#include "Foundation/Signal.h"

#include <compare>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Foundation {

// A length of time in ticks of 100 ns; it may be negative.
class TimeSpan {
public:
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    static constexpr TimeSpan FromTicks(int64_t ticks) { return TimeSpan(ticks); }
    // Exact for whole numbers; fractions go to the nearest tick. Too long a time throws an OverflowError.
    template <Number T>
    static TimeSpan FromMilliseconds(T value) {
        return Scaled(value, TicksPerMillisecond);
    }
    template <Number T>
    static TimeSpan FromSeconds(T value) {
        return Scaled(value, TicksPerSecond);
    }
    template <Number T>
    static TimeSpan FromMinutes(T value) {
        return Scaled(value, TicksPerMinute);
    }
    template <Number T>
    static TimeSpan FromHours(T value) {
        return Scaled(value, TicksPerHour);
    }
    template <Number T>
    static TimeSpan FromDays(T value) {
        return Scaled(value, TicksPerDay);
    }

    // Reads "[-][days.]hours:minutes[:seconds[.fraction]]", or whole days. Throws a FormatError.
    static TimeSpan Parse(std::string_view text);
    static std::optional<TimeSpan> TryParse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    // The parts as a clock shows them: whole days, then hours 0 to 23 and so on. All are negative in a negative span.
    constexpr int Days() const { return int(ticks / TicksPerDay); }
    constexpr int Hours() const { return int(ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return int(ticks / TicksPerMillisecond % 1000); }
    // The whole span in one unit. An integer cast cuts it to whole units.
    constexpr double TotalDays() const { return double(ticks) / TicksPerDay; }
    constexpr double TotalHours() const { return double(ticks) / TicksPerHour; }
    constexpr double TotalMinutes() const { return double(ticks) / TicksPerMinute; }
    constexpr double TotalSeconds() const { return double(ticks) / TicksPerSecond; }
    constexpr double TotalMilliseconds() const { return double(ticks) / TicksPerMillisecond; }

    constexpr auto operator<=>(const TimeSpan &) const = default;
    constexpr TimeSpan operator-() const { return TimeSpan(-ticks); }
    constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(ticks + other.ticks); }
    constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(ticks - other.ticks); }
    constexpr TimeSpan &operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan &operator-=(TimeSpan other) { return *this = *this - other; }

private:
    constexpr explicit TimeSpan(int64_t ticks) : ticks(ticks) {}
    static TimeSpan Scaled(double value, int64_t unit) { return TimeSpan(Checked<int64_t>(value * double(unit))); }
    template <Integer T>
    static TimeSpan Scaled(T value, int64_t unit) {
        int64_t ticks = 0;
        if (__builtin_mul_overflow(value, unit, &ticks))
            Detail::ThrowOverflow();
        return TimeSpan(ticks);
    }

    int64_t ticks = 0;
};

// Writes "[-][d.]hh:mm:ss[.fffffff]"; or by a pattern of d, h, m, s, f (one to seven digits of the fraction) and
// literals after a backslash or in quotes: "dd\.hh\:mm\:ss".
std::string ToText(TimeSpan span);
std::string ToText(TimeSpan span, std::string_view pattern);

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
// Whether a date and time is in UTC or in local time. Unspecified means that it may be from any clock.
enum class DateTimeKind : uint8_t { Unspecified, Utc, Local };

// A date and time of the years 1 to 9999 in ticks of 100 ns. Comparing and subtracting ignore the kind, so they don't
// convert between time zones. Results outside those years throw an OutOfRangeError.
class DateTime {
public:
    static constexpr int64_t UnixEpochTicks = 719'162 * TimeSpan::TicksPerDay;
    static constexpr int64_t MaxTicks = 3'652'059 * TimeSpan::TicksPerDay - 1;

    // 0001-01-01 00:00.
    constexpr DateTime() = default;
    explicit DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, int hour, int minute, int second = 0, int millisecond = 0,
             DateTimeKind kind = DateTimeKind::Unspecified);

    // Read the time from Clock::Current().
    static DateTime UtcNow();
    static DateTime Now();
    // Today's local date at 00:00.
    static DateTime Today() { return Now().Date(); }
    static DateTime FromUnixSeconds(int64_t seconds);
    static DateTime FromUnixMilliseconds(int64_t milliseconds);
    static DateTime MaxValue() { return DateTime(MaxTicks); }

    // Reads any usual form: ISO 8601, "2024/1/31 18:05:00", "1/31/2024 6:05 PM", "31 Jan 2024", HTTP dates. A text
    // ending in Z gives a UTC time, one with an offset a local time, any other an unspecified one. Throws a
    // FormatError.
    static DateTime Parse(std::string_view text);
    static std::optional<DateTime> TryParse(std::string_view text);
    // Reads the text by the first of the patterns (see ToText) that fits. White space around the text's parts is
    // ignored. Only K and z read a zone; missing parts are as in DateTime().
    static std::optional<DateTime> TryParse(std::string_view text, std::initializer_list<std::string_view> patterns);

    constexpr int64_t Ticks() const { return ticks; }
    constexpr DateTimeKind Kind() const { return kind; }
    DateTime WithKind(DateTimeKind newKind) const { return DateTime(ticks, newKind); }

    int Year() const { return Calendar().year; }
    int Month() const { return Calendar().month; }
    int Day() const { return Calendar().day; }
    int DayOfYear() const;
    Foundation::DayOfWeek DayOfWeek() const { return Foundation::DayOfWeek((ticks / TimeSpan::TicksPerDay + 1) % 7); }
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::TicksPerDay, kind); }
    TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(ticks % TimeSpan::TicksPerDay); }

    // An unspecified time counts as local on the way to UTC, and as UTC on the way to local time.
    DateTime ToUtc() const;
    DateTime ToLocal() const;
    // The time since 1970-01-01 in UTC; a fraction is cut off. Here an unspecified time counts as UTC.
    int64_t UnixSeconds() const { return UnixMilliseconds() / 1000; }
    int64_t UnixMilliseconds() const;

    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMilliseconds(double milliseconds) const { return *this + TimeSpan::FromMilliseconds(milliseconds); }
    // The same day of the other month, or that month's last day if it is shorter.
    DateTime AddMonths(int months) const;
    DateTime AddYears(int years) const;

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    DateTime &operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime &operator-=(TimeSpan span) { return *this = *this - span; }
    constexpr TimeSpan operator-(const DateTime &other) const { return TimeSpan::FromTicks(ticks - other.ticks); }
    constexpr bool operator==(const DateTime &other) const { return ticks == other.ticks; }
    constexpr auto operator<=>(const DateTime &other) const { return ticks <=> other.ticks; }

    static bool IsLeapYear(int year);
    static int DaysInMonth(int year, int month);

private:
    struct CalendarDay {
        int year;
        int month;
        int day;
    };
    CalendarDay Calendar() const;

    int64_t ticks = 0;
    DateTimeKind kind = DateTimeKind::Unspecified;
};

// Writes "1/31/2024 6:05:00 PM", or follows a pattern such as "MM/dd/yy", "ddd MMM d HH:mm:ss yyyy" or
// "yyyy-MM-dd'T'HH:mm:ss'Z'". A single letter stands for a whole pattern: "O" (ISO 8601 with seven decimals and the
// zone, which reads back unchanged), "R" (HTTP), "s" (sortable), "u", "d", "D", "t", "T", "f", "F", "g", "G", "M" or
// "Y".
std::string ToText(const DateTime &time);
std::string ToText(const DateTime &time, std::string_view pattern);

// The rules by which a place shifts its clocks against UTC. Cheap to copy.
class TimeZone {
public:
    // UTC.
    TimeZone();
    // The zone with this name in the zone database, such as "America/New_York"; nullopt if it is unknown.
    static std::optional<TimeZone> Find(std::string_view id);
    // The zone this machine is set to, or UTC when it cannot be read.
    static TimeZone OfMachine();

    std::string Id() const;
    // The zone's English name at that time, such as "Eastern Daylight Time".
    std::string NameAt(const DateTime &utc) const;
    // Local time minus UTC.
    TimeSpan OffsetAt(const DateTime &utc) const;
    TimeSpan BaseOffset() const;
    bool IsDaylightSaving(const DateTime &utc) const;

    DateTime ToLocal(const DateTime &utc) const;
    // A local time that the clocks skip in spring counts as if they had not been moved yet. A time that occurs twice in
    // autumn means the later one.
    DateTime ToUtc(const DateTime &local) const;

private:
    struct Rules;
    explicit TimeZone(std::shared_ptr<const Rules> rules) : rules(std::move(rules)) {}

    std::shared_ptr<const Rules> rules;
};

// The source of the time for all code. By default that is the machine's clock; a ClockScope puts another in its place.
class Clock {
public:
    virtual ~Clock() = default;
    virtual DateTime UtcNow() const = 0;
    // Time since some fixed moment. It never jumps, whatever happens to the date.
    virtual TimeSpan Monotonic() const = 0;
    virtual const TimeZone &Zone() const = 0;

    int64_t UnixMilliseconds() const { return UtcNow().UnixMilliseconds(); }

    static const Clock &Current();
    static const Clock &Machine();
};

// Makes a clock the current one, for all threads, until the scope ends, which restores the previous clock. Scopes must
// end in reverse order.
class ClockScope {
public:
    explicit ClockScope(const Clock &clock);
    ~ClockScope();
    ClockScope(const ClockScope &) = delete;
    ClockScope &operator=(const ClockScope &) = delete;

private:
    const Clock *previous;
};

// The time of the game's servers, which no player can change by setting his clock. Everything with a date or a duration
// uses it. Until a server first answers in this run, it is the device's clock, and nothing may end for good: so check
// `IsKnown` before something is removed, completed, reset or restarted.
class ServersTime {
public:
    static DateTime Now();
    static bool IsKnown();

    // Called with the time in a server's answer. A difference of less than five seconds is ignored, since answers take
    // time to arrive.
    static void Hear(const DateTime &utcNow);

    // Raised once in a run, at the first answer, with how far the servers are ahead of the device's clock.
    static Signal<ServersTime, TimeSpan> &BecameKnown();
};

// A clock for tests, which only moves when it is told to. It is the current clock as long as it exists.
class ManualClock : public Clock {
public:
    explicit ManualClock(const DateTime &utcNow = DateTime(2024, 1, 1), const TimeZone &zone = TimeZone());

    DateTime UtcNow() const override { return utcNow; }
    TimeSpan Monotonic() const override { return monotonic; }
    const TimeZone &Zone() const override { return zone; }

    void Advance(TimeSpan span);
    // Sets the date as a player does in the settings: the monotonic time stays.
    void SetUtcNow(const DateTime &time) { utcNow = time.WithKind(DateTimeKind::Utc); }
    void SetZone(const TimeZone &newZone) { zone = newZone; }

private:
    DateTime utcNow;
    TimeSpan monotonic;
    TimeZone zone;
    ClockScope scope;
};

}

using namespace Foundation;
