/*
 * Turns numbers into text and back with to_chars and from_chars, which ignore the machine's
 * locale, and rounds doubles. Reading goes through NumberReader, which takes the parts of a text
 * from left to right as far as the style allows them; whatever it leaves over makes the text
 * invalid. Integers are read from the collected digits, floating numbers from a cleaned copy of
 * the text. The parsing functions report a ParseFailure, so that the caller can choose between an
 * empty result and the exception of ThrowParseFailure.
 */
#include "Foundation/Numbers.h"

#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Foundation {

namespace {

constexpr std::string_view whiteSpace = " \t\n\v\f\r";

std::string_view WithoutWhiteSpace(std::string_view text) {
    // In a blank text nothing is found, and the minimum removes all of it. The search below then
    // finds nothing either, and its npos + 1 wraps around to 0, which gives an empty text.
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    return text.substr(0, text.find_last_not_of(whiteSpace) + 1);
}

// Reads the parts of a number from left to right.
class NumberReader {
public:
    NumberReader(std::string_view text, NumberStyle style)
        : rest(Allows(style, NumberStyle::WhiteSpace) ? WithoutWhiteSpace(text) : text), style(style) {}

    std::string_view Rest() const { return rest; }

    bool TakeIf(char expected) {
        if (!rest.starts_with(expected))
            return false;
        rest.remove_prefix(1);
        return true;
    }
    // Skips the sign, if there is one. Returns whether the number is negative.
    bool TakeSign() {
        if (!Allows(style, NumberStyle::Sign))
            return false;
        const bool negative = TakeIf('-');
        // A plus is taken only if there was no minus, so "-+5" fails at the digits.
        if (!negative)
            TakeIf('+');
        return negative;
    }
    // Appends the digits at the current position and returns how many they are. Separators are skipped, except before
    // the first.
    size_t TakeDigits(std::string &digits, bool separated = false) {
        // The text may already hold a sign or earlier digits, so only what is added here counts.
        // Separators may stand anywhere after the first digit: the size of the groups isn't
        // checked, and "1,23" gives 123.
        const size_t start = digits.size();
        for (; !rest.empty(); rest.remove_prefix(1)) {
            const char next = rest.front();
            if (next >= '0' && next <= '9')
                digits += next;
            else if (next != ',' || !separated || digits.size() == start)
                break;
        }
        return digits.size() - start;
    }
    size_t TakeWhole(std::string &digits) { return TakeDigits(digits, Allows(style, NumberStyle::Thousands)); }

private:
    std::string_view rest;
    NumberStyle style;
};

// Returns the number in the form that from_chars reads, or "" if the text is no number.
std::string PlainNumber(std::string_view text, NumberStyle style) {
    NumberReader reader(text, style);
    // from_chars accepts neither a leading plus nor separators, so both are left out:
    // "+1,234.5E+3" becomes "1234.5e3".
    std::string plain = reader.TakeSign() ? "-" : "";
    size_t digits = reader.TakeWhole(plain);
    if (Allows(style, NumberStyle::Point) && reader.TakeIf('.')) {
        plain += '.';
        digits += reader.TakeDigits(plain);
    }
    // Digits on both sides of the point count together: "5." and ".5" are numbers, "." and "-" are
    // not.
    if (digits == 0)
        return {};
    if (Allows(style, NumberStyle::Exponent) && (reader.TakeIf('e') || reader.TakeIf('E'))) {
        plain += reader.TakeSign() ? "e-" : "e";
        if (reader.TakeDigits(plain) == 0)
            return {};
    }
    return reader.Rest().empty() ? plain : std::string();
}

// Whether a number that its type can't hold is too close to 0, not too large.
bool IsTiny(std::string_view plain) {
    const size_t exponentAt = std::min(plain.find('e'), plain.size());
    const std::string_view mantissa = plain.substr(0, exponentAt);
    int64_t exponent = 0;
    if (exponentAt < plain.size()) {
        const std::string_view digits = plain.substr(exponentAt + 1);
        // The exponent itself may be too large for 64 bits. Its sign alone decides then.
        if (std::from_chars(digits.data(), digits.data() + digits.size(), exponent).ec != std::errc())
            return digits.starts_with('-');
    }
    const auto point = int64_t(std::min(mantissa.find('.'), mantissa.size()));
    // Estimates the power of ten from the distance between the point and the first digit that
    // isn't 0. "0.001e-400" gives -400 + 1 - 4 = -403, so it is tiny; "1e400" gives 400 + 1 - 0 =
    // 401, so it is too large. A minus sign moves both positions by one and cancels out. A number
    // out of range has such a digit, so the search succeeds.
    return exponent + point - int64_t(mantissa.find_first_of("123456789")) < 0;
}

template <typename T>
Detail::ParseFailure ParseFloatingAs(std::string_view text, NumberStyle style, T &result) {
    const std::string plain = PlainNumber(text, style);
    if (plain.empty()) {
        // An empty result may still be one of the words for special values, so the text is read
        // again from its start.
        NumberReader reader(text, style);
        const bool negative = reader.TakeSign();
        if (EqualsIgnoringCase(reader.Rest(), "NaN"))
            result = std::numeric_limits<T>::quiet_NaN();
        else if (EqualsIgnoringCase(reader.Rest(), "Infinity"))
            result = negative ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
        else
            return Detail::ParseFailure::Format;
        return Detail::ParseFailure::None;
    }
    // from_chars leaves the result alone when the number is out of range, so a tiny number gives
    // this 0 and counts as read.
    result = 0;
    const std::errc code = std::from_chars(plain.data(), plain.data() + plain.size(), result).ec;
    return code == std::errc() || IsTiny(plain) ? Detail::ParseFailure::None : Detail::ParseFailure::Overflow;
}

template <typename T>
std::string FloatingTextAs(T value) {
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    // Negative zero ends here too, and loses its sign.
    if (value == 0)
        return "0";
    std::array<char, 40> buffer;
    const auto write = [&](int digits) {
        return std::to_chars(buffer.begin(), buffer.end(), value, std::chars_format::general, digits).ptr;
    };
    if constexpr (std::same_as<T, double>) {
        // The fast way for most numbers: if the shortest text that reads back as the same value has at most 15 digits,
        // this text is the result.
        if (std::abs(value) >= 1e-4 && std::abs(value) < 1e15) {
            char *end = std::to_chars(buffer.begin(), buffer.end(), value, std::chars_format::fixed).ptr;
            const char *first = std::find_if(buffer.begin(), end, [](char c) { return c >= '1' && c <= '9'; });
            // Counts the digits from the first that isn't 0, without the point. 0.1 has one and
            // stays as it is; 0.1 + 0.2 gives 0.30000000000000004, which has 17, so it is written
            // again with 17 digits.
            const bool isShort = end - first - std::count(first, static_cast<const char *>(end), '.') <= 15;
            return {buffer.begin(), isShort ? end : write(17)};
        }
    }
    // digits10 is 15 for a double and 6 for a float, which gets one more.
    char *end = write(std::numeric_limits<T>::digits10 + (sizeof(T) == sizeof(float) ? 1 : 0));
    T readBack = 0;
    std::from_chars(buffer.begin(), end, readBack);
    if (readBack != value)
        end = write(std::numeric_limits<T>::max_digits10);
    std::replace(buffer.begin(), end, 'e', 'E');
    return {buffer.begin(), end};
}

template <typename T>
std::string IntegerTextAs(T value) {
    // Just enough for the longest results: 20 digits unsigned, or a minus and 19 digits.
    std::array<char, 20> buffer;
    return {buffer.begin(), std::to_chars(buffer.begin(), buffer.end(), value).ptr};
}

template <typename Round>
double RoundDecimals(double value, int decimals, Round round) {
    const double scale = std::pow(10.0, decimals);
    const double scaled = value * scale;
    // From here on a double has no decimals left to round.
    constexpr double wholeOnly = 4503599627370496.0;
    // With two decimals, 1234.5678 is scaled to 123456.78, rounded to 123457 and divided to
    // 1234.57. NaN and the infinities fail the comparison and come back unchanged.
    return std::abs(scaled) < wholeOnly ? round(scaled) / scale : value;
}

}

namespace Detail {

std::string IntegerText(int64_t value) { return IntegerTextAs(value); }

std::string IntegerText(uint64_t value) { return IntegerTextAs(value); }

std::string FloatingText(double value) { return FloatingTextAs(value); }

std::string FloatingText(float value) { return FloatingTextAs(value); }

// Sign and magnitude stay apart because the range depends on the target, which ParseInto checks:
// "-128" fits an int8_t, whose limit is 127 + 1 for negative numbers. Overflow here means that the
// digits exceed even 64 bits.
ParseFailure ParseInteger(std::string_view text, NumberStyle style, ParsedInteger &result) {
    NumberReader reader(text, style);
    result.negative = reader.TakeSign();
    std::string digits;
    if (reader.TakeWhole(digits) == 0 || !reader.Rest().empty())
        return ParseFailure::Format;
    const std::errc code = std::from_chars(digits.data(), digits.data() + digits.size(), result.magnitude).ec;
    return code == std::errc() ? ParseFailure::None : ParseFailure::Overflow;
}

ParseFailure ParseFloating(std::string_view text, NumberStyle style, double &result) {
    return ParseFloatingAs(text, style, result);
}

// Reads straight into a float, since a detour through a double would round twice.
ParseFailure ParseFloating(std::string_view text, NumberStyle style, float &result) {
    return ParseFloatingAs(text, style, result);
}

ParseFailure ParseBool(std::string_view text, bool &result) {
    const std::string_view word = WithoutWhiteSpace(text);
    result = EqualsIgnoringCase(word, "True");
    return result || EqualsIgnoringCase(word, "False") ? ParseFailure::None : ParseFailure::Format;
}

void ThrowParseFailure(ParseFailure failure, std::string_view text) {
    // Quotes at most 100 bytes, so that a huge input can't blow up the message.
    const std::string quoted = "\"" + std::string(text.substr(0, 100)) + "\"";
    if (failure == ParseFailure::Overflow)
        throw OverflowError("The number is too large or too small: " + quoted);
    throw FormatError("Not a valid value: " + quoted);
}

void ThrowOverflow() { throw OverflowError("The number does not fit the requested kind"); }

}

// nearbyint follows the current rounding mode; the default one sends a half to the even neighbour.
double RoundHalfEven(double value) { return std::nearbyint(value); }

double RoundHalfEven(double value, int decimals) {
    return RoundDecimals(value, decimals, [](double scaled) { return std::nearbyint(scaled); });
}

double RoundHalfAway(double value, int decimals) {
    return RoundDecimals(value, decimals, [](double scaled) { return std::round(scaled); });
}

}
