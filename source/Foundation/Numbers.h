#pragma once

#include "Foundation/Errors.h"

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Foundation {

// Numbers as text and back, and conversions between number kinds. Texts use "." as the decimal point and ","
// between thousands, whatever the machine's own settings are.

template <typename T>
concept Integer = std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char> && !std::same_as<T, wchar_t> &&
                  !std::same_as<T, char8_t> && !std::same_as<T, char16_t> && !std::same_as<T, char32_t>;
template <typename T>
concept Number = Integer<T> || std::same_as<T, float> || std::same_as<T, double>;

// The characters that a text may hold besides digits. Combine with |. Point and Exponent only apply to floats and
// doubles.
enum class NumberStyle : uint8_t {
    Digits = 0,
    WhiteSpace = 1,
    Sign = 2,
    Thousands = 4,
    Point = 8,
    Exponent = 16,
    Whole = WhiteSpace | Sign,
    Any = WhiteSpace | Sign | Thousands | Point | Exponent,
};
constexpr NumberStyle operator|(NumberStyle left, NumberStyle right) {
    return NumberStyle(uint8_t(left) | uint8_t(right));
}
constexpr bool Allows(NumberStyle style, NumberStyle part) { return (uint8_t(style) & uint8_t(part)) != 0; }
template <typename T>
inline constexpr NumberStyle defaultNumberStyle = std::floating_point<T> ? NumberStyle::Any : NumberStyle::Whole;

namespace Detail {
std::string IntegerText(int64_t value);
std::string IntegerText(uint64_t value);
std::string FloatingText(double value);
std::string FloatingText(float value);

struct ParsedInteger {
    uint64_t magnitude;
    bool negative;
};
enum class ParseFailure : uint8_t { None, Format, Overflow };
ParseFailure ParseInteger(std::string_view text, NumberStyle style, ParsedInteger &result);
ParseFailure ParseFloating(std::string_view text, NumberStyle style, double &result);
ParseFailure ParseFloating(std::string_view text, NumberStyle style, float &result);
ParseFailure ParseBool(std::string_view text, bool &result);
[[noreturn]] void ThrowParseFailure(ParseFailure failure, std::string_view text);
[[noreturn]] void ThrowOverflow();

template <typename T>
ParseFailure ParseInto(std::string_view text, NumberStyle style, T &result) {
    if constexpr (std::same_as<T, bool>) {
        return ParseBool(text, result);
    } else if constexpr (std::floating_point<T>) {
        return ParseFloating(text, style, result);
    } else {
        ParsedInteger parsed{};
        if (const ParseFailure failure = ParseInteger(text, style, parsed); failure != ParseFailure::None)
            return failure;
        constexpr uint64_t largest = uint64_t(std::numeric_limits<T>::max());
        const uint64_t limit = parsed.negative ? (std::is_signed_v<T> ? largest + 1 : 0) : largest;
        if (parsed.magnitude > limit)
            return ParseFailure::Overflow;
        result = T(parsed.negative ? 0 - parsed.magnitude : parsed.magnitude);
        return ParseFailure::None;
    }
}
}

// Returns "True" or "False".
template <std::same_as<bool> T>
std::string ToText(T value) {
    return value ? "True" : "False";
}
template <Integer T>
std::string ToText(T value) {
    if constexpr (std::is_signed_v<T>)
        return Detail::IntegerText(int64_t(value));
    else
        return Detail::IntegerText(uint64_t(value));
}
// 15 significant digits (7 for a float) where these read back to the same value, else 17 (9): "0.1", "1E+15",
// "1E-05", "NaN", "Infinity", "-Infinity".
template <std::floating_point T>
std::string ToText(T value) {
    return Detail::FloatingText(value);
}

// Reads any number kind or a bool ("True", "False" in any letter case): Parse<int32_t>(text). Throws a FormatError,
// or an OverflowError when the number does not fit the kind.
template <typename T>
    requires Number<T> || std::same_as<T, bool>
T Parse(std::string_view text, NumberStyle style = defaultNumberStyle<T>) {
    T result{};
    if (const auto failure = Detail::ParseInto(text, style, result); failure != Detail::ParseFailure::None)
        Detail::ThrowParseFailure(failure, text);
    return result;
}
template <typename T>
    requires Number<T> || std::same_as<T, bool>
std::optional<T> TryParse(std::string_view text, NumberStyle style = defaultNumberStyle<T>) {
    T result{};
    if (Detail::ParseInto(text, style, result) != Detail::ParseFailure::None)
        return std::nullopt;
    return result;
}

// Rounds to the nearest whole number, or to a number of decimals. A half goes to the even neighbour: 2.5 gives 2, 3.5
// gives 4.
double RoundHalfEven(double value);
double RoundHalfEven(double value, int decimals);
// Rounds a half away from zero: 2.5 gives 3, -2.5 gives -3.
double RoundHalfAway(double value, int decimals = 0);

// Converts the number to another kind. To an integer, it rounds half to even, and throws an OverflowError for NaN and
// what doesn't fit. To a float, it gives the nearest value that this can hold.
template <Number To, Number From>
To Checked(From value) {
    if constexpr (std::floating_point<To>) {
        return To(value);
    } else if constexpr (std::floating_point<From>) {
        const double rounded = RoundHalfEven(double(value));
        // The upper bound is a power of two, which a double holds exactly.
        const double end = std::ldexp(1.0, std::numeric_limits<To>::digits);
        const double begin = std::is_signed_v<To> ? -end : 0.0;
        if (!(rounded >= begin && rounded < end))
            Detail::ThrowOverflow();
        return To(rounded);
    } else {
        if (!std::in_range<To>(value))
            Detail::ThrowOverflow();
        return To(value);
    }
}

// The number as another kind without a check. Integers keep their low bits. A fraction is cut off; a floating value
// beyond the target's range gives the nearest end of the range, and what is not a number gives 0.
template <Number To, Number From>
constexpr To Wrap(From value) {
    if constexpr (std::integral<To> && std::floating_point<From>) {
        if (value != value)
            return 0;
        constexpr auto limits = std::numeric_limits<To>();
        if (value >= From(limits.max()))
            return limits.max();
        if (value <= From(limits.min()))
            return limits.min();
    }
    return To(value);
}

}

using namespace Foundation;
