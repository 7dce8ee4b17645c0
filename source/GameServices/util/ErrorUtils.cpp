/*
 * Turns a caught error into the dictionary that goes into a log record. ErrorAsData combines the
 * type name, the message and the stack, and leaves out "s" when StackTraceAsData has found no
 * calls. CallAsData splits each stack line into class and method by text search alone.
 */
#include "GameServices/util/ErrorUtils.h"

#include "Foundation/Text.h"
#include "Foundation/Types.h"

namespace gs::util {

namespace {

Dictionary CallAsData(std::string_view line) {
    // The anonymous namespace must go first, as its parenthesis would be taken for the start of
    // the parameters below.
    std::string call = Replace(Replace(Trim(line), "(anonymous namespace)::", ""), "::", ".");
    if (call.starts_with("at "))
        call.erase(0, 3);
    // The search stops at the parameters, whose types may contain dots: "at a::B::Run(c::D, int)"
    // gives the class "a.B" and the method "Run(c.D,int)".
    const size_t dot = call.rfind('.', call.find('('));
    const std::string method = Replace(call.substr(dot + 1), ", ", ",");
    const size_t end = method.rfind(')');
    return {{"c", dot == std::string::npos ? "" : call.substr(0, dot)},
            {"m", end == std::string::npos ? method + "()" : method.substr(0, end + 1)},
            {"f", nullptr}};
}

// Reads the type without a rethrow. The pointer must not be null.
std::string ErrorTypeName(const std::exception_ptr &error) {
    return Type::Of(*error.__cxa_exception_type()).FullName();
}

}

Dictionary ErrorUtils::ErrorAsData(const std::exception_ptr &error) {
    Require(error ? &error : nullptr, "error");
    const Dictionary data{{"t", ErrorTypeName(error)}, {"m", MessageOf(error)}};
    if (const List stack = StackTraceAsData(error))
        data.Set("s", stack);
    return data;
}

List ErrorUtils::StackTraceAsData(const std::exception_ptr &error) {
    const List calls;
    try {
        // An exception_ptr gives access to its object just by a rethrow, which needs a pointer
        // that isn't null.
        if (error)
            std::rethrow_exception(error);
    } catch (const Error &known) {
        for (const std::string &line : SplitNonEmpty(known.StackText(), "\n"))
            calls.Add(CallAsData(line));
    } catch (...) {
        // Errors from other libraries have no stack, so the list stays empty.
    }
    return calls.IsEmpty() ? nullptr : calls;
}

}
