/*
 * Reads, writes and converts dates, time spans and time zones, and tells the current time. Dates
 * are counted in ticks of 100 nanoseconds with a kind that says whether they are UTC, local or
 * unspecified. Writing and reading share TakePart, which cuts a pattern into runs of letters and
 * literals; AppendPart writes such parts and DateTimeReader reads them. Zone offsets come from
 * ICU. The current time and zone are asked of Clock::Current, which a ClockScope can replace.
 * ServersTime adds the monotonic clock to a start value derived from the last time it accepted.
 */
#include "Foundation/Time.h"

#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <ctime>
#include <limits>
#include <span>
#include <unicode/locid.h>
#include <unicode/timezone.h>

namespace Foundation {

namespace {

// A tick is 100 nanoseconds, so a second has ten million of them and its fraction seven digits.
constexpr int fractionDigits = 7;

constexpr std::array<std::string_view, 12> monthNames{"January",   "February", "March",    "April",
                                                      "May",       "June",     "July",     "August",
                                                      "September", "October",  "November", "December"};
constexpr std::array<std::string_view, 7> dayNames{"Sunday",   "Monday", "Tuesday", "Wednesday",
                                                   "Thursday", "Friday", "Saturday"};

struct StandardPattern {
    std::string_view letters;
    std::string_view pattern;
};
// Letters that share a row mean the same in either case; for the others, case matters. The Z in
// "u" and the GMT in "r" are quoted literals: the time is written as it stands, without conversion
// to UTC.
constexpr StandardPattern standardPatterns[]{
    {"oO", "yyyy-MM-dd'T'HH:mm:ss.fffffffK"},
    {"rR", "ddd, dd MMM yyyy HH:mm:ss 'GMT'"},
    {"s", "yyyy-MM-dd'T'HH:mm:ss"},
    {"u", "yyyy-MM-dd HH:mm:ss'Z'"},
    {"d", "M/d/yyyy"},
    {"D", "dddd, MMMM d, yyyy"},
    {"t", "h:mm tt"},
    {"T", "h:mm:ss tt"},
    {"f", "dddd, MMMM d, yyyy h:mm tt"},
    {"F", "dddd, MMMM d, yyyy h:mm:ss tt"},
    {"g", "M/d/yyyy h:mm tt"},
    {"G", "M/d/yyyy h:mm:ss tt"},
    {"mM", "MMMM d"},
    {"yY", "MMMM yyyy"},
};

// The usual forms that DateTime::Parse knows. A date may stand alone or before a time; the last date pattern contains
// its own time.
constexpr std::string_view datePatterns[]{"yyyy-M-d",   "yyyy/M/d",   "M/d/yyyy", "M/d/yy",      "yyyyMMdd",
                                          "d MMM yyyy", "d-MMM-yyyy", "d-MMM-yy", "MMM d, yyyy", "MMM d HH:mm:ss yyyy"};
// The point before a fraction must be present in the text, so there is one form with a fraction
// and one without.
constexpr std::string_view timePatterns[]{"h:mm:ss tt", "h:mm tt", "H:mm:ss.FFFFFFFK", "H:mm:ssK", "H:mmK"};

// A pattern of a single character names a standard pattern; longer ones are used as they are. An
// unknown name throws a FormatError.
std::string_view ExpandStandard(std::string_view pattern) {
    if (pattern.size() != 1)
        return pattern;
    for (const StandardPattern &standard : standardPatterns)
        if (standard.letters.find(pattern[0]) != std::string_view::npos)
            return standard.pattern;
    throw FormatError("Unknown date format: \"" + std::string(pattern) + "\"");
}

// A run of one pattern letter, or a literal.
struct PatternPart {
    char letter = 0;
    int count = 0;
    std::string_view literal;
};

// Cuts the next part off the front of the pattern, which must not be empty. Only characters in
// `letters` form runs; others are literals. A literal is a view into the pattern, so the pattern's
// text must outlive it.
PatternPart TakePart(std::string_view &pattern, std::string_view letters) {
    const char first = pattern.front();
    if (letters.find(first) != std::string_view::npos) {
        // The search gives npos if the run reaches the end of the pattern.
        const size_t count = std::min(pattern.find_first_not_of(first), pattern.size());
        pattern.remove_prefix(count);
        // The whole run is consumed, but its count stops at 20, which bounds the width that
        // numbers are padded to.
        return {first, int(std::min<size_t>(count, 20)), {}};
    }
    // The literal lies from `begin` to `end`, and the pattern goes on at `next`. That may lie one
    // past the end if a quote isn't closed or a backslash comes last, hence the limit.
    const auto take = [&pattern](size_t begin, size_t end, size_t next) {
        const std::string_view literal = pattern.substr(begin, end - begin);
        pattern.remove_prefix(std::min(next, pattern.size()));
        return PatternPart{0, 0, literal};
    };
    if (first == '\'' || first == '"') {
        // "'T'HH" gives the literal T and leaves HH. Without a closing quote, the rest of the
        // pattern is the literal.
        const size_t end = std::min(pattern.find(first, 1), pattern.size());
        return take(1, end, end + 1);
    }
    if (first == '\\')
        return take(1, 2, 2);
    // The percent sign isn't written: it only keeps a single letter from being a standard pattern.
    return take(0, first == '%' ? 0 : 1, 1);
}

// Zeros go in front of a minus sign, too, so callers pass absolute values. A number wider than the
// width isn't cut.
std::string Padded(int64_t value, int width) { return PadStart(ToText(value), size_t(width), '0'); }

std::string FractionText(int64_t ticks, int digits) {
    // Digits are cut off, not rounded: 1,234,567 ticks with 3 digits give "123". The zeros in
    // front matter, since 5 ticks are "0000005".
    return Padded(std::abs(ticks % TimeSpan::TicksPerSecond), fractionDigits).substr(0, size_t(digits));
}

// Appends the digits of the fraction without zeros at the end. If none are left, a point before them is removed, too.
void AppendFraction(std::string &text, int64_t ticks, int digits) {
    // With "s.FFF", 1.25 seconds become "1.25" and 2 seconds become "2".
    text += TrimEnd(FractionText(ticks, digits), "0");
    if (text.ends_with('.'))
        text.pop_back();
}

std::string OffsetText(const DateTime &time, int count) {
    // An unspecified time counts as local here, because ToUtc treats it so.
    const TimeSpan offset = time - time.ToUtc();
    // The sign is taken from the whole offset, since one of minus 30 minutes has 0 hours. A count
    // of 1 gives "+2", 2 gives "+02" and 3 gives "+02:00".
    const std::string hours = (offset < TimeSpan() ? "-" : "+") + Padded(std::abs(offset.Hours()), std::min(count, 2));
    return count < 3 ? hours : hours + ":" + Padded(std::abs(offset.Minutes()), 2);
}

std::string_view NameText(std::string_view name, int count) { return count == 3 ? name.substr(0, 3) : name; }

void AppendPart(std::string &text, const DateTime &time, const PatternPart &part) {
    const int count = part.count;
    // Hour 0 becomes 12, 12 stays 12 and 13 becomes 1.
    const int hour12 = (time.Hour() + 11) % 12 + 1;
    const std::string_view half = time.Hour() < 12 ? "AM" : "PM";
    switch (part.letter) {
    case 'y':
        // One or two letters write the year within its century: 2005 is "5" with "y" and "05" with
        // "yy".
        text += Padded(count < 3 ? time.Year() % 100 : time.Year(), count);
        break;
    case 'M':
        // March is "3", "03", "Mar" or "March" for one to four letters.
        text += count < 3 ? Padded(time.Month(), count) : NameText(monthNames[size_t(time.Month() - 1)], count);
        break;
    case 'd':
        text += count < 3 ? Padded(time.Day(), count) : NameText(dayNames[size_t(time.DayOfWeek())], count);
        break;
    case 'H':
        text += Padded(time.Hour(), std::min(count, 2));
        break;
    case 'h':
        text += Padded(hour12, std::min(count, 2));
        break;
    case 'm':
        text += Padded(time.Minute(), std::min(count, 2));
        break;
    case 's':
        text += Padded(time.Second(), std::min(count, 2));
        break;
    case 'f':
        text += FractionText(time.Ticks(), count);
        break;
    case 'F':
        AppendFraction(text, time.Ticks(), count);
        break;
    case 't':
        // A single t writes just "A" or "P".
        text += half.substr(0, size_t(count));
        break;
    case 'z':
        text += OffsetText(time, count);
        break;
    case 'K':
        // An unspecified time gets no zone at all, so reading the text back gives an unspecified
        // time again.
        if (time.Kind() != DateTimeKind::Unspecified)
            text += time.Kind() == DateTimeKind::Utc ? "Z" : OffsetText(time, 3);
        break;
    default:
        text += part.literal;
    }
}

// Takes as many ASCII digits as there are, up to `most`, and leaves the others in the text. This
// is how "20240115" is split into 2024, 01 and 15 without separators. With fewer digits than
// `fewest`, the text stays as it was.
std::optional<int> TakeNumber(std::string_view &text, size_t fewest, size_t most) {
    const size_t digits = std::min({text.find_first_not_of("0123456789"), text.size(), most});
    if (digits < fewest)
        return std::nullopt;
    const auto number = TryParse<int>(text.substr(0, digits), NumberStyle::Digits);
    text.remove_prefix(digits);
    return number;
}

// Leaves the text untouched if it doesn't match, so callers can try one literal after another. An
// empty literal always matches.
bool TakeLiteral(std::string_view &text, std::string_view literal) {
    if (!StartsWithIgnoringCase(text, literal))
        return false;
    text.remove_prefix(literal.size());
    return true;
}

// Reads a fraction of a second with any number of digits, and returns its ticks.
int64_t TakeFraction(std::string_view &text) {
    const size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    std::string fraction(text.substr(0, std::min<size_t>(digits, fractionDigits)));
    text.remove_prefix(digits);
    // Filled up at the end, "5" becomes 5,000,000 ticks, which is half a second. Digits after the
    // seventh are dropped, and no digits at all give 0.
    fraction.resize(fractionDigits, '0');
    return Parse<int64_t>(fraction);
}

// The parts of a date and time while a text is read.
class DateTimeReader {
public:
    // Holds only plain values and a view of the text. A copy is therefore a cheap way to remember
    // a place and try several patterns from there; the text must outlive the copies.
    explicit DateTimeReader(std::string_view text) : rest(text) {}

    // Stops at the first part that doesn't match. Fields and rest then keep what was read so far,
    // so a reader that failed must not be used for another pattern.
    bool Read(std::string_view pattern) {
        while (!pattern.empty()) {
            const PatternPart part = TakePart(pattern, "yMdHhmsfFtzK");
            if (!ReadPart(part))
                return false;
        }
        return true;
    }

    // Skips a weekday in front of the date: it isn't needed.
    void SkipDayName() {
        SkipSpace();
        if (TakeName(dayNames))
            TakeLiteral(rest, ",");
    }
    void SkipSeparator() {
        SkipSpace();
        if (!TakeLiteral(rest, "T"))
            TakeLiteral(rest, ",");
    }

    // Checks the fields together and builds the result. Text that is left over makes it fail, so a
    // pattern must cover everything but white space at the end.
    std::optional<DateTime> Finish() {
        SkipSpace();
        // Year and month are checked before DaysInMonth is asked about them. The hour, minute and
        // second need no lower limit, because their digits are read without a sign. With AM or PM
        // the hour must lie between 1 and 12.
        const bool valid = rest.empty() && year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 &&
                           day <= DateTime::DaysInMonth(year, month) && hour <= 23 && minute <= 59 && second <= 59 &&
                           !(afternoon && (hour < 1 || hour > 12));
        if (!valid)
            return std::nullopt;
        // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15.
        const int fullHour = afternoon ? hour % 12 + (*afternoon ? 12 : 0) : hour;
        const DateTime time = DateTime(year, month, day, fullHour, minute, second) + TimeSpan::FromTicks(fraction);
        // A zone such as Z or GMT gives a UTC time, while a numeric offset, even +00:00, gives a
        // local one.
        if (!offset)
            return time.WithKind(isUtc ? DateTimeKind::Utc : DateTimeKind::Unspecified);
        // 12:00 with an offset of +02:00 is 10:00 UTC. Near the first and last date the offset
        // could lead out of the valid range, where the constructor would throw, so the result is
        // held at the limits.
        const int64_t utc = std::clamp<int64_t>((time - DateTime()).Ticks() - offset->Ticks(), 0, DateTime::MaxTicks);
        return DateTime(utc, DateTimeKind::Utc).ToLocal();
    }

private:
    void SkipSpace() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r\n"), rest.size())); }

    // Reads a name in full or its first three letters.
    std::optional<int> TakeName(std::span<const std::string_view> names) {
        // The full name is tried first: the short form would also match "January", but leave
        // "uary" behind.
        for (size_t i = 0; i < names.size(); ++i)
            if (TakeLiteral(rest, names[i]) || TakeLiteral(rest, names[i].substr(0, 3)))
                return int(i);
        return std::nullopt;
    }

    // If the number is missing, the field keeps its value.
    bool TakeInto(int &field, size_t fewest, size_t most) {
        const auto number = TakeNumber(rest, fewest, most);
        field = number.value_or(field);
        return number.has_value();
    }

    bool ReadYear(int count) {
        // Long years need exactly as many digits as the pattern has letters, so that "yyyy"
        // refuses a year of two digits.
        if (count > 2)
            return TakeInto(year, size_t(count), size_t(count));
        if (!TakeInto(year, size_t(count), 2))
            return false;
        // 49 means 2049 and 50 means 1950.
        year += year < 50 ? 2000 : 1900;
        return true;
    }

    bool ReadHalf() {
        // Both letters are needed in the text, even if the pattern has a single t.
        const bool isAfternoon = TakeLiteral(rest, "PM");
        if (!isAfternoon && !TakeLiteral(rest, "AM"))
            return false;
        afternoon = isAfternoon;
        return true;
    }

    bool ReadOffset() {
        const bool negative = rest.starts_with('-');
        if (!negative && !rest.starts_with('+'))
            return false;
        rest.remove_prefix(1);
        int hours = 0;
        int minutes = 0;
        if (!TakeInto(hours, 1, 2) || hours > 14)
            return false;
        // After the hours, the text either ends or goes on with two digits of minutes, with or
        // without a colon: "+2", "+0230" and "+02:30" are all read.
        if ((TakeLiteral(rest, ":") || !rest.empty()) && (!TakeInto(minutes, 2, 2) || minutes > 59))
            return false;
        const TimeSpan size = TimeSpan::FromMinutes(hours * 60 + minutes);
        offset = negative ? -size : size;
        return true;
    }

    // A text that ends here has no zone, which is accepted and leaves the time unspecified.
    bool ReadZone() {
        isUtc = TakeLiteral(rest, "Z") || TakeLiteral(rest, "GMT") || TakeLiteral(rest, "UTC");
        return isUtc || rest.empty() || ReadOffset();
    }

    bool ReadPart(const PatternPart &part) {
        // White space before a part is skipped, however much there is, whether or not the pattern
        // has any there.
        SkipSpace();
        const auto fewest = size_t(part.count);
        switch (part.letter) {
        case 'y':
            return ReadYear(part.count);
        case 'M':
            if (part.count > 2) {
                const auto index = TakeName(monthNames);
                month = index.value_or(0) + 1;
                return index.has_value();
            }
            return TakeInto(month, fewest, 2);
        case 'd':
            // The name of a day is read but not compared with the date.
            return part.count > 2 ? TakeName(dayNames).has_value() : TakeInto(day, fewest, 2);
        case 'H':
        case 'h':
            // Both letters read the hour alike; Finish applies AM or PM, which comes later in the
            // text.
            return TakeInto(hour, fewest, 2);
        case 'm':
            return TakeInto(minute, fewest, 2);
        case 's':
            return TakeInto(second, fewest, 2);
        case 'f':
        case 'F':
            // Succeeds even without digits, and the number of letters in the pattern doesn't
            // matter.
            fraction = TakeFraction(rest);
            return true;
        case 't':
            return ReadHalf();
        case 'z':
            return ReadOffset();
        case 'K':
            return ReadZone();
        default:
            // White space in the text has been skipped already, so it must be taken off the
            // literal as well. A literal of spaces only becomes empty and matches.
            return TakeLiteral(rest, Trim(part.literal));
        }
    }

    std::string_view rest;
    // Fields that a pattern doesn't mention keep these values, so "MMMM yyyy" gives the first day
    // of the month at midnight.
    int year = 1;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int64_t fraction = 0;
    // Empty if the text had no AM or PM, and the hour then counts from 0 to 23.
    std::optional<bool> afternoon;
    std::optional<TimeSpan> offset;
    bool isUtc = false;
};

// Accepts days alone ("5"), hours and minutes with optional seconds and fraction ("1:30",
// "1:30:15.5"), or days, a point and such a time ("2.01:30"), each with an optional minus in
// front.
std::optional<TimeSpan> ReadTimeSpan(std::string_view text) {
    const bool negative = TakeLiteral(text, "-");
    int64_t ticks = 0;
    // Reads the next part and adds it to `ticks`. Returns false if the part is missing or reaches the limit.
    const auto add = [&](int limit, int64_t unit) {
        const auto number = TakeNumber(text, 1, 8);
        ticks += number.value_or(0) * unit;
        return number && *number < limit;
    };
    // A span of 10,675,198 days and 23:59:59.9999999 still fits into 64-bit ticks.
    constexpr int mostDays = 10'675'199;
    // Looks past the first number without consuming it: a colon behind it means that it is hours,
    // anything else that it is days.
    std::string_view ahead = text;
    TakeNumber(ahead, 1, 8);
    if (!ahead.starts_with(':')) {
        if (!add(mostDays, TimeSpan::TicksPerDay))
            return std::nullopt;
        if (text.empty())
            return TimeSpan::FromTicks(negative ? -ticks : ticks);
        if (!TakeLiteral(text, "."))
            return std::nullopt;
    }
    // Hours stop at 23, so a full day must be written as "1.00:00"; "24:00" is refused.
    if (!add(24, TimeSpan::TicksPerHour) || !TakeLiteral(text, ":") || !add(60, TimeSpan::TicksPerMinute))
        return std::nullopt;
    if (TakeLiteral(text, ":")) {
        if (!add(60, TimeSpan::TicksPerSecond))
            return std::nullopt;
        if (TakeLiteral(text, "."))
            ticks += TakeFraction(text);
    }
    if (!text.empty())
        return std::nullopt;
    return TimeSpan::FromTicks(negative ? -ticks : ticks);
}

int64_t TicksOf(int year, int month, int day) {
    // DaysInMonth is reached only with a valid year and month.
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > DateTime::DaysInMonth(year, month))
        throw OutOfRangeError("There is no such date: " + Format("{0:0000}-{1:00}-{2:00}", year, month, day));
    const std::chrono::sys_days days = std::chrono::year(year) / month / day;
    // Days are counted from 1970 and are negative before it: 1969-12-31 is -1.
    return DateTime::UnixEpochTicks + days.time_since_epoch().count() * TimeSpan::TicksPerDay;
}

double IcuTime(const DateTime &time) {
    // ICU counts time in milliseconds since 1970, held in a double.
    return double((time.Ticks() - DateTime::UnixEpochTicks) / TimeSpan::TicksPerMillisecond);
}

DateTime Shifted(const DateTime &time, TimeSpan offset, DateTimeKind kind) {
    // Held at the first and last valid tick, since the constructor would throw if a zone's offset
    // led past them.
    return DateTime(std::clamp<int64_t>(time.Ticks() + offset.Ticks(), 0, DateTime::MaxTicks), kind);
}

class MachineClock : public Clock {
public:
    DateTime UtcNow() const override {
        using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;
        const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
        return DateTime(DateTime::UnixEpochTicks + std::chrono::duration_cast<Ticks>(sinceEpoch).count(),
                        DateTimeKind::Utc);
    }
    // Doesn't use the steady clock, which stands still while the machine sleeps.
    TimeSpan Monotonic() const override {
        timespec sinceStart{};
        clock_gettime(CLOCK_BOOTTIME, &sinceStart);
        // 100 nanoseconds are one tick.
        return TimeSpan::FromTicks(sinceStart.tv_sec * TimeSpan::TicksPerSecond + sinceStart.tv_nsec / 100);
    }
    const TimeZone &Zone() const override { return zone; }

private:
    // Found out once, when the clock is created. A zone that the machine changes to later isn't
    // noticed.
    TimeZone zone = TimeZone::OfMachine();
};

// Null while the machine's own clock is in use.
std::atomic<const Clock *> replacedClock;

}

TimeSpan TimeSpan::Parse(std::string_view text) {
    if (const auto span = TryParse(text))
        return *span;
    // Only the first 100 bytes of the text go into the message, however long the input is.
    throw FormatError("Not a time span: \"" + std::string(text.substr(0, 100)) + "\"");
}

std::optional<TimeSpan> TimeSpan::TryParse(std::string_view text) { return ReadTimeSpan(Trim(text)); }

std::string ToText(TimeSpan span) {
    // Days appear only if there are any, and a fraction always has seven digits: 90 seconds give
    // "00:01:30", and 26 hours and half a second give "1.02:00:00.5000000".
    const std::string_view days = span.Days() != 0 ? "d\\.hh\\:mm\\:ss" : "hh\\:mm\\:ss";
    const std::string fraction = span.Ticks() % TimeSpan::TicksPerSecond != 0 ? "\\.fffffff" : "";
    // The overload with a pattern writes absolute values, so the sign is put in front here.
    return (span < TimeSpan() ? "-" : "") + ToText(span, std::string(days) + fraction);
}

std::string ToText(TimeSpan span, std::string_view pattern) {
    // These names all stand for the default form. Other single letters are ordinary patterns here:
    // "d" writes the number of days.
    if (pattern.empty() || pattern == "c" || pattern == "g" || pattern == "G")
        return ToText(span);
    std::string text;
    while (!pattern.empty()) {
        const PatternPart part = TakePart(pattern, "dhmsfF");
        switch (part.letter) {
        case 'd':
            text += Padded(std::abs(span.Days()), part.count);
            break;
        case 'h':
            // Hours are those within the day, so a pattern without d leaves whole days out: 26
            // hours with "hh" give "02".
            text += Padded(std::abs(span.Hours()), part.count);
            break;
        case 'm':
            text += Padded(std::abs(span.Minutes()), part.count);
            break;
        case 's':
            text += Padded(std::abs(span.Seconds()), part.count);
            break;
        case 'f':
            text += FractionText(span.Ticks(), part.count);
            break;
        case 'F':
            AppendFraction(text, span.Ticks(), part.count);
            break;
        default:
            text += part.literal;
        }
    }
    return text;
}

// The constructors from a date and time pass through this one, and so does operator+, which relies
// on its check.
DateTime::DateTime(int64_t ticks, DateTimeKind kind) : ticks(ticks), kind(kind) {
    if (ticks < 0 || ticks > MaxTicks)
        throw OutOfRangeError("A date lies outside the years 1 to 9999");
}

DateTime::DateTime(int year, int month, int day, DateTimeKind kind) : DateTime(TicksOf(year, month, day), kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond, DateTimeKind kind)
    : DateTime(year, month, day, kind) {
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 ||
        millisecond > 999)
        throw OutOfRangeError("There is no such time: " +
                              Format("{0:00}:{1:00}:{2:00}.{3:000}", hour, minute, second, millisecond));
    // Added after the range check, but the parts stay below one day together, so the date can't
    // change.
    ticks += hour * TimeSpan::TicksPerHour + minute * TimeSpan::TicksPerMinute + second * TimeSpan::TicksPerSecond +
             millisecond * TimeSpan::TicksPerMillisecond;
}

DateTime DateTime::UtcNow() { return Clock::Current().UtcNow(); }

// Both the time and the zone come from Clock::Current, so a replaced clock determines them, too.
DateTime DateTime::Now() { return UtcNow().ToLocal(); }

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
    return DateTime(UnixEpochTicks, DateTimeKind::Utc) + TimeSpan::FromSeconds(seconds);
}

DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
    return DateTime(UnixEpochTicks, DateTimeKind::Utc) + TimeSpan::FromMilliseconds(milliseconds);
}

DateTime DateTime::Parse(std::string_view text) {
    if (const auto time = TryParse(text))
        return *time;
    throw FormatError("Not a date and time: \"" + std::string(text.substr(0, 100)) + "\"");
}

// Tries each date form, first alone and then with each time form behind it. "Mon, 15 Jan 2024
// 10:30:00 GMT" loses its weekday, matches "d MMM yyyy" and then "H:mm:ssK", and becomes a UTC
// time.
std::optional<DateTime> DateTime::TryParse(std::string_view text) {
    for (const std::string_view date : datePatterns) {
        DateTimeReader afterDate(text);
        afterDate.SkipDayName();
        if (!afterDate.Read(date))
            continue;
        // Finishes a copy, so that afterDate stays where the date ended if a time follows.
        if (const auto time = DateTimeReader(afterDate).Finish())
            return time;
        afterDate.SkipSeparator();
        for (const std::string_view pattern : timePatterns) {
            // Each time form starts again from the end of the date.
            DateTimeReader reader = afterDate;
            if (!reader.Read(pattern))
                continue;
            if (const auto time = reader.Finish())
                return time;
        }
    }
    return std::nullopt;
}

std::optional<DateTime> DateTime::TryParse(std::string_view text, std::initializer_list<std::string_view> patterns) {
    for (const std::string_view pattern : patterns) {
        DateTimeReader reader(text);
        // Patterns may be names of standard patterns. An unknown one throws a FormatError, while a
        // text that doesn't match just leads on to the next pattern.
        if (!reader.Read(ExpandStandard(pattern)))
            continue;
        if (const auto time = reader.Finish())
            return time;
    }
    return std::nullopt;
}

int DateTime::DayOfYear() const { return int((Date() - DateTime(Year(), 1, 1)).Days()) + 1; }

// An unspecified time is taken as local here, but as UTC by ToLocal. Only a time that already has
// the wanted kind is returned unchanged.
DateTime DateTime::ToUtc() const { return kind == DateTimeKind::Utc ? *this : Clock::Current().Zone().ToUtc(*this); }

DateTime DateTime::ToLocal() const {
    return kind == DateTimeKind::Local ? *this : Clock::Current().Zone().ToLocal(*this);
}

int64_t DateTime::UnixMilliseconds() const {
    // Unlike in ToUtc, an unspecified time counts as UTC here.
    const int64_t utcTicks = kind == DateTimeKind::Local ? ToUtc().ticks : ticks;
    return (utcTicks - UnixEpochTicks) / TimeSpan::TicksPerMillisecond;
}

DateTime DateTime::AddMonths(int months) const {
    const CalendarDay from = Calendar();
    // Months are numbered through from year 0, so January of year 1 is 12. For 31 January 2024
    // plus one month, 24288 + 1 = 24289 splits into year 2024 and month 2, and the day is cut to
    // 29.
    const int64_t index = int64_t(from.year) * 12 + from.month - 1 + months;
    if (index < 12 || index >= 10'000 * 12)
        throw OutOfRangeError("A date lies outside the years 1 to 9999");
    const int year = int(index / 12);
    const int month = int(index % 12) + 1;
    return DateTime(year, month, std::min(from.day, DaysInMonth(year, month)), kind) + TimeOfDay();
}

// Going through months turns 29 February into the 28th if the new year isn't a leap year.
DateTime DateTime::AddYears(int years) const { return AddMonths(Checked<int>(int64_t(years) * 12)); }

DateTime DateTime::operator+(TimeSpan span) const {
    int64_t sum = 0;
    // If the sum overflows, -1 is passed on, which the constructor rejects as out of range.
    return DateTime(__builtin_add_overflow(ticks, span.Ticks(), &sum) ? -1 : sum, kind);
}

bool DateTime::IsLeapYear(int year) { return std::chrono::year(year).is_leap(); }

int DateTime::DaysInMonth(int year, int month) {
    const std::chrono::year_month_day_last last = std::chrono::year(year) / month / std::chrono::last;
    return int(unsigned(last.day()));
}

DateTime::CalendarDay DateTime::Calendar() const {
    // The time of day is taken off before dividing, because division rounds towards zero. For
    // 1969-12-31 18:00, the -6 hours to 1970 would give day 0; taking off 18 hours makes it -24
    // hours and so day -1.
    const std::chrono::days days((ticks - UnixEpochTicks - ticks % TimeSpan::TicksPerDay) / TimeSpan::TicksPerDay);
    const std::chrono::year_month_day date{std::chrono::sys_days(days)};
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
}

std::string ToText(const DateTime &time) { return ToText(time, "G"); }

std::string ToText(const DateTime &time, std::string_view pattern) {
    std::string text;
    for (std::string_view rest = ExpandStandard(pattern.empty() ? "G" : pattern); !rest.empty();)
        AppendPart(text, time, TakePart(rest, "yMdHhmsfFtzK"));
    return text;
}

// Wraps the ICU zone. TimeZone objects hold it through a shared pointer to const, so copies share
// one.
struct TimeZone::Rules {
    std::unique_ptr<icu::TimeZone> zone;

    // `isLocal` says whether the time is given in this zone's local time or in UTC. The result
    // includes daylight saving.
    TimeSpan OffsetAt(const DateTime &time, bool isLocal) const {
        int32_t base = 0;
        int32_t saving = 0;
        UErrorCode status = U_ZERO_ERROR;
        zone->getOffset(IcuTime(time), isLocal, base, saving, status);
        return TimeSpan::FromMilliseconds(base + saving);
    }
};

TimeZone::TimeZone() {
    // Created on first use and shared by every default TimeZone, which is UTC.
    static const auto utc =
        std::make_shared<const Rules>(Rules{std::unique_ptr<icu::TimeZone>(icu::TimeZone::createTimeZone("UTC"))});
    rules = utc;
}

std::optional<TimeZone> TimeZone::Find(std::string_view id) {
    const auto wide = icu::UnicodeString::fromUTF8({id.data(), int32_t(id.size())});
    std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone(wide));
    // For an id it doesn't know, ICU returns its "unknown" zone rather than null.
    if (*zone == icu::TimeZone::getUnknown())
        return std::nullopt;
    return TimeZone(std::make_shared<const Rules>(Rules{std::move(zone)}));
}

TimeZone TimeZone::OfMachine() {
    std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    // Falls back to UTC if the machine's zone can't be determined.
    if (!zone || *zone == icu::TimeZone::getUnknown())
        return TimeZone();
    return TimeZone(std::make_shared<const Rules>(Rules{std::move(zone)}));
}

std::string TimeZone::Id() const {
    icu::UnicodeString id;
    std::string text;
    return rules->zone->getID(id).toUTF8String(text);
}

std::string TimeZone::NameAt(const DateTime &utc) const {
    icu::UnicodeString name;
    std::string text;
    // The name is always in English, and differs between standard and daylight saving time.
    return rules->zone->getDisplayName(IsDaylightSaving(utc), icu::TimeZone::LONG, icu::Locale::getUS(), name)
        .toUTF8String(text);
}

TimeSpan TimeZone::OffsetAt(const DateTime &utc) const { return rules->OffsetAt(utc, false); }

// The offset without daylight saving.
TimeSpan TimeZone::BaseOffset() const { return TimeSpan::FromMilliseconds(rules->zone->getRawOffset()); }

bool TimeZone::IsDaylightSaving(const DateTime &utc) const {
    UErrorCode status = U_ZERO_ERROR;
    int32_t base = 0;
    int32_t saving = 0;
    rules->zone->getOffset(IcuTime(utc), false, base, saving, status);
    return saving != 0;
}

// Shifts whatever it is given without looking at its kind. DateTime::ToLocal and ToUtc keep a time
// from being shifted twice.
DateTime TimeZone::ToLocal(const DateTime &utc) const { return Shifted(utc, OffsetAt(utc), DateTimeKind::Local); }

DateTime TimeZone::ToUtc(const DateTime &local) const {
    // The rules are asked with local time here, since the UTC time isn't known yet.
    return Shifted(local, -rules->OffsetAt(local, true), DateTimeKind::Utc);
}

const Clock &Clock::Current() {
    // Read just once: another thread could set it back to null between the test and the use.
    const Clock *replaced = replacedClock;
    return replaced ? *replaced : Machine();
}

const Clock &Clock::Machine() {
    static const MachineClock clock;
    return clock;
}

// Keeps only the address, so the clock must outlive the scope. Each scope restores the clock it
// found, so nested scopes must end in reverse order.
ClockScope::ClockScope(const Clock &clock) : previous(replacedClock.exchange(&clock)) {}

ClockScope::~ClockScope() { replacedClock = previous; }

namespace {

// Keeps times as their value at the moment when the monotonic clock was 0. Adding that clock's
// reading gives the current time, whatever happens to the device's clock meanwhile.
struct HeardTime {
    static constexpr int64_t none = std::numeric_limits<int64_t>::min();

    // The servers' time at which the monotonic clock was 0, in ticks.
    std::atomic<int64_t> atZero = none;
    // The device's time when the monotonic clock was 0, in ticks. Its distance from atZero corrects times that were
    // taken from the device's clock. If the player sets that clock during the game, the earliest value is kept, so that
    // these times become too late rather than too early.
    std::atomic<int64_t> deviceAtZero = std::numeric_limits<int64_t>::max();
    Signal<ServersTime, TimeSpan> becameKnown;
};
constinit ProcessWide<HeardTime> heardTime;

}

// Returns the device's time and, as a side effect, lowers deviceAtZero if this reading leads to an
// earlier value.
static DateTime DeviceTime(HeardTime &heard, const Clock &clock) {
    const DateTime now = clock.UtcNow();
    const int64_t atZero = now.Ticks() - clock.Monotonic().Ticks();
    int64_t earliest = heard.deviceAtZero;
    // A failed exchange loads the current value into `earliest`, so the loop ends once a value at
    // least as early is stored, even if another thread stored it.
    while (atZero < earliest && !heard.deviceAtZero.compare_exchange_weak(earliest, atZero)) {
    }
    return now;
}

DateTime ServersTime::Now() {
    HeardTime &heard = heardTime.Get();
    const int64_t atZero = heard.atZero;
    const Clock &clock = Clock::Current();
    // Before a server has been heard, the device's clock is used and its start value is noted for
    // the later correction.
    return atZero == HeardTime::none ? DeviceTime(heard, clock)
                                     : DateTime(atZero + clock.Monotonic().Ticks(), DateTimeKind::Utc);
}

bool ServersTime::IsKnown() { return heardTime.Get().atZero != HeardTime::none; }

void ServersTime::Hear(const DateTime &utcNow) {
    constexpr int64_t tremble = 5 * TimeSpan::TicksPerSecond;
    HeardTime &heard = heardTime.Get();
    const Clock &clock = Clock::Current();
    const int64_t atZero = utcNow.Ticks() - clock.Monotonic().Ticks();
    const int64_t before = heard.atZero;
    // Small differences are ignored, so the time doesn't jump with each message: 3 seconds change
    // nothing, 6 seconds replace the value.
    if (before != HeardTime::none && std::abs(atZero - before) < tremble)
        return;
    // Called for its side effect: deviceAtZero must hold a real value before it is subtracted
    // below.
    DeviceTime(heard, clock);
    // Stored before the signal is raised, so that its receivers already get the new time from Now.
    heard.atZero = atZero;
    // Raised for the first time heard, not for later corrections. The span is what must be added
    // to the device's times: it is positive if the device's clock is slow.
    if (before == HeardTime::none)
        heard.becameKnown.Raise(TimeSpan::FromTicks(atZero - heard.deviceAtZero));
}

Signal<ServersTime, TimeSpan> &ServersTime::BecameKnown() { return heardTime.Get().becameKnown; }

ManualClock::ManualClock(const DateTime &utcNow, const TimeZone &zone)
    : utcNow(utcNow.WithKind(DateTimeKind::Utc)), zone(zone), scope(*this) {}

// Both clocks move by the same span, so the difference between them, from which ServersTime
// reckons, stays the same.
void ManualClock::Advance(TimeSpan span) {
    utcNow += span;
    monotonic += span;
}

}
