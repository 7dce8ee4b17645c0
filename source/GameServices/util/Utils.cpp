/*
 * Orders values of varying types, and formats, joins and splits text. CompareObjects throws where
 * it finds no order, whereas SafeFormat catches a formatting error and returns a marked text built
 * with Join. The functions share no state.
 */
#include "GameServices/util/Utils.h"

#include "CommonSdk/Data/Locator.h"
#include "Foundation/Conversion.h"
#include "Foundation/Culture.h"
#include "Foundation/Text.h"

namespace gs::util {

namespace {

template <typename T>
int OrderOf(T left, T right) {
    return left == right ? 0 : left > right ? 1 : -1;
}

// Returns the number as a type that holds every 64-bit integer exactly.
long double ExactNumber(const Value &number) {
    // Taken separately because the upper half of this range doesn't fit into int64_t.
    if (number.Is<uint64_t>())
        return number.Get<uint64_t>();
    // Through a double, 9007199254740993 would equal 9007199254740992.
    if (number.IsInteger())
        return Convert<int64_t>(number);
    return Convert<double>(number);
}

std::string ShownValue(const Value &value) {
    return value.IsText() ? std::string(value.AsText()) : Json::Stringify(value);
}

}

// Returns -1, 0 or 1. Two nulls are equal, but a null and a value can't be compared. After the
// number check the left value's kind alone picks the comparison, so the right one must be of the
// same kind.
int Utils::CompareObjects(const Value &left, const Value &right) {
    using Kelvane::CommonSdk::TypeNameOf;
    if (left.IsNull() && right.IsNull())
        return 0;
    if (left.IsNull() || right.IsNull())
        throw Error(Format("Can't compare values {0} and {1}", ShownValue(left), ShownValue(right)));
    if (left.IsNumber() != right.IsNumber())
        throw Error(Format("Can't compare values ({0}){1} and ({2}){3}", TypeNameOf(left), ShownValue(left),
                           TypeNameOf(right), ShownValue(right)));
    if (left.IsNumber())
        return OrderOf(ExactNumber(left), ExactNumber(right));
    // Comparing the result with 0 reduces it to -1, 0 or 1.
    if (left.IsText())
        return OrderOf(CompareCulture(left.AsText(), right.AsText()), 0);
    if (left.Kind() == ValueKind::Enum)
        return OrderOf(left.EnumNumber(), right.EnumNumber());
    return OrderOf(left.Get<bool>(), right.Get<bool>());
}

std::string Utils::Join(std::span<const FormatArgument> array, std::string_view separator) {
    return Foundation::Join(separator, Map(array, [](const FormatArgument &item) {
                                // Each item is written on its own, with "{!!!}" as the fallback,
                                // so that one failing item doesn't cost the others.
                                return Isolate([&] { return item.Write({}); }, std::string("{!!!}"));
                            }));
}

std::string Utils::SafeFormat(std::string_view format, std::span<const FormatArgument> args) {
    try {
        // Without arguments the text is returned as it is, so braces in it aren't read as
        // placeholders.
        return args.empty() ? std::string(format) : FormatList(format, args);
    } catch (...) {
        // The failed format is now an argument and isn't parsed again: "{0} {1}" with the argument
        // 5 shows as "!!![{0} {1}|5]!!!".
        return Format("!!![{0}|{1}]!!!", format, Join(args, "|"));
    }
}

Dictionary Utils::ParseQueryString(std::string_view text) {
    const Dictionary entries;
    // Without a question mark, find returns npos, and adding 1 wraps to 0, so the whole text is
    // parsed.
    for (const std::string &piece : Split(text.substr(text.find('?') + 1), '&')) {
        const std::vector<std::string> parts = Split(piece, '=');
        // A piece without exactly one "=" gets an empty value: "a=1&b" gives "1" for a and "" for
        // b. Nothing is percent-decoded.
        entries.Add(parts[0], parts.size() == 2 ? parts[1] : "");
    }
    return entries;
}

}
