/*
 * Turns the arguments of a log call into text without letting a bad argument or format break the
 * caller. SafeFormat tries the normal formatting first and falls back to listing the raw format
 * and each argument. FindError picks out the error, whose stack the text leaves out.
 */
#include "GameServices/log/LogFormatter.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

namespace gs::log {

std::string LogFormatter::Format(std::string_view format, const Value &value) {
    if (value.IsNull())
        return std::string(None);
    if (value.IsObject()) {
        const std::exception_ptr *error = value.Unbox<std::exception_ptr>();
        return error ? Format(format, *error) : Type::Of(value.BoxedType()).FullName();
    }
    if (value.IsList() || value.IsDictionary()) {
        try {
            return Json::Stringify(value);
        } catch (const Error &) {
            return value.IsList() ? "List" : "Dictionary";
        }
    }
    if (format.empty() || !value.IsNumber())
        return Convert<std::string>(value);
    if (!value.IsInteger())
        return ToText(Convert<double>(value), format);
    // Unsigned 64-bit values go their own way, as those above the int64_t maximum would not fit
    // the signed conversion.
    return value.Is<uint64_t>() ? ToText(value.Get<uint64_t>(), format) : ToText(Convert<int64_t>(value), format);
}

std::string LogFormatter::Format(std::string_view, const std::exception_ptr &error) {
    if (!error)
        return std::string(None);
    const std::string text = Describe(error);
    // Without a stack, find gives npos and substr keeps the whole text.
    return text.substr(0, text.find("\n  at "));
}

// Goes by the static type of the argument, so an error boxed in a Value is not found. Empty error
// pointers are passed over.
std::exception_ptr FindError(LogArguments args) {
    for (const LogArgument &argument : args) {
        if (std::exception_ptr error = argument.AsError())
            return error;
    }
    return nullptr;
}

static std::string TextOrMark(const LogArgument &argument) {
    try {
        const std::string text = ToText(argument, "");
        return text == LogFormatter::None ? "{!!!}" : text;
    } catch (...) {
        return "{!!!}";
    }
}

std::string SafeFormat(std::string_view format, LogArguments args) {
    if (args.empty())
        return std::string(format);
    try {
        return FormatList(format, std::vector<FormatArgument>(args.begin(), args.end()));
    } catch (...) {
        // If formatting "{0} {x" with 7 and a null throws, this gives "!!![{0} {x|7|{!!!}]!!!".
        std::string text = "!!![" + std::string(format);
        for (const LogArgument &argument : args)
            text += '|' + TextOrMark(argument);
        return text + "]!!!";
    }
}

}
