#pragma once

#include "Foundation/Format.h"
#include "Foundation/Value.h"

#include <vector>

namespace gs::util {

// Compares and formats values of any type, and calls functions that may throw.
class Utils {
public:
    static bool IsNumericType(const Value &value) { return value.IsNumber(); }
    // -1, 0 or 1. Numbers compare across their kinds; anything else only with its own kind, and null only with null.
    static int CompareObjects(const Value &left, const Value &right);

    // The function's result, or the default if it throws.
    template <typename F, typename T>
    static T Isolate(F func, T defaultValue) {
        try {
            return func();
        } catch (...) {
            return defaultValue;
        }
    }
    template <typename Items, typename F>
    static auto Map(const Items &array, F func) {
        std::vector<std::decay_t<decltype(func(*std::begin(array)))>> results;
        for (const auto &item : array)
            results.push_back(func(item));
        return results;
    }

    // Values that can't be written as text show as "{!!!}".
    static std::string Join(std::span<const FormatArgument> array, std::string_view separator);
    // Without arguments, returns the format as it is. If the format doesn't fit its arguments, returns both side by
    // side.
    static std::string SafeFormat(std::string_view format, std::span<const FormatArgument> args);

    // Returns the fields of a query, or of a URL with one. Decodes nothing. Throws a DuplicateKeyError if a key is
    // given twice.
    static Dictionary ParseQueryString(std::string_view text);
};

}
