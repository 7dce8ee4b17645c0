#pragma once

#include "Foundation/Numbers.h"

#include <array>
#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace Foundation {

// A number in a standard format ("D2", "N0", "F1", "X8", "P", "C", "E3", "G", "R") or a custom one ("0.00", "#,##0",
// "0.#%", "0.0E+00", "positive;negative;zero"). Digits are rounded half away from zero. An unknown format is a
// FormatError.
template <Number T>
std::string ToText(T value, std::string_view format);

namespace Detail {
std::string FormatNumber(int64_t value, int bytes, std::string_view format);
std::string FormatNumber(uint64_t value, int bytes, std::string_view format);
std::string FormatNumber(double value, std::string_view format);
std::string FormatNumber(float value, std::string_view format);

template <typename T>
concept TextByFormat = requires(const T &value, std::string_view format) { std::string(ToText(value, format)); };
template <typename T>
concept TextOnly = requires(const T &value) { std::string(ToText(value)); };
}

template <Number T>
std::string ToText(T value, std::string_view format) {
    if constexpr (std::floating_point<T>)
        return Detail::FormatNumber(value, format);
    else if constexpr (std::is_signed_v<T>)
        return Detail::FormatNumber(int64_t(value), sizeof value, format);
    else
        return Detail::FormatNumber(uint64_t(value), sizeof value, format);
}

// One argument of Format: text, a character, a bool, a number, an enum, an optional (nullopt gives an empty text), or
// any type with a ToText(value) or ToText(value, format) in its namespace. Such a function hides the ToText of numbers
// there; `using Foundation::ToText;` brings it back. An argument refers to the value and must not outlive it.
class FormatArgument {
public:
    FormatArgument(std::nullptr_t) {}
    FormatArgument(const char *text) : content(std::string_view(text ? text : "")) {}
    template <typename T>
    FormatArgument(const T &value) {
        if constexpr (std::convertible_to<const T &, std::string_view>)
            content = std::string_view(value);
        else if constexpr (std::same_as<T, char>)
            content = std::string_view(&value, 1);
        else
            content = Writable{&value, &WriteAs<T>};
    }
    template <typename T>
    FormatArgument(const std::optional<T> &value) {
        if (value)
            *this = FormatArgument(*value);
    }

    std::string Write(std::string_view format) const;

private:
    struct Writable {
        const void *value;
        std::string (*write)(const void *value, std::string_view format);
    };

    template <typename T>
    static std::string WriteAs(const void *pointer, std::string_view format) {
        const T &value = *static_cast<const T *>(pointer);
        if constexpr (Detail::TextByFormat<T>) {
            return ToText(value, format);
        } else if constexpr (std::is_enum_v<T>) {
            if constexpr (Detail::TextOnly<T>)
                if (format.empty() || format == "G" || format == "g")
                    return ToText(value);
            return ToText(std::underlying_type_t<T>(value), format);
        } else {
            static_assert(Detail::TextOnly<T>, "needs a function ToText for this type, beside the type");
            return ToText(value);
        }
    }

    std::variant<std::string_view, Writable> content;
};

// Replaces each {index,width:format} by that argument; width and format are optional. A negative width aligns to the
// left instead of the right. {{ and }} are braces. Throws a FormatError if an argument is missing.
//     Format("{0} {1,6} {2:D2}", "level", name, 7)
template <typename... Arguments>
std::string Format(std::string_view format, const Arguments &...arguments);
// Like Format, for a list of arguments that is made at run time.
std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments);

template <typename... Arguments>
std::string Format(std::string_view format, const Arguments &...arguments) {
    const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
    return FormatList(format, list);
}

}

using namespace Foundation;
