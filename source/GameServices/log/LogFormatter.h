#pragma once

#include "Foundation/Format.h"
#include "Foundation/Types.h"

#include <filesystem>

namespace gs::log {

// How arguments of log calls are written: trees as JSON, missing values as "(null)", members of enumerations by name,
// errors without their stack, and everything else as Format writes it.
struct LogFormatter {
    static constexpr std::string_view None = "(null)";

    static std::string Format(std::string_view format, const Value &value);
    static std::string Format(std::string_view format, const std::exception_ptr &error);
    static std::string Format(std::string_view, const std::filesystem::path &path) { return path.string(); }
    template <typename T>
    static std::string Format(std::string_view format, const std::optional<T> &value) {
        return value ? Format(format, *value) : std::string(None);
    }
    template <typename T>
    static std::string Format(std::string_view format, const T &value) {
        if constexpr (std::same_as<T, List> || std::same_as<T, Dictionary> || std::is_null_pointer_v<T>) {
            return Format(format, Value(value));
        } else {
            if constexpr (std::is_enum_v<T>)
                if (format.empty() && EnumType::Find(typeid(T)))
                    return NameOf(value);
            return FormatArgument(value).Write(format);
        }
    }
};

// One argument of a log call. It refers to the value, so it must not be kept.
class LogArgument {
public:
    template <typename T>
    LogArgument(const T &value) : value(&value), write(&WriteAs<T>), isError(std::same_as<T, std::exception_ptr>) {}

    // Null if the argument is not an error.
    std::exception_ptr AsError() const { return isError ? *static_cast<const std::exception_ptr *>(value) : nullptr; }
    friend std::string ToText(const LogArgument &argument, std::string_view format) {
        return argument.write(argument.value, format);
    }

private:
    template <typename T>
    static std::string WriteAs(const void *value, std::string_view format) {
        return LogFormatter::Format(format, *static_cast<const T *>(value));
    }

    const void *value;
    std::string (*write)(const void *value, std::string_view format);
    bool isError;
};
using LogArguments = std::span<const LogArgument>;

// The first error among the arguments, or null.
std::exception_ptr FindError(LogArguments args);

// Never throws: a format that does not fit gives "!!![format|argument|argument]!!!". Without arguments the text stays
// as it is, braces included.
std::string SafeFormat(std::string_view format, LogArguments args);

}
