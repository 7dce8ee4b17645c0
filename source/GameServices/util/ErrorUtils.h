#pragma once

#include "Foundation/Value.h"

namespace gs::util {

// Turns errors into data trees for log records.
class ErrorUtils {
public:
    // {"t": type, "m": message, "s": stack}
    static Dictionary ErrorAsData(const std::exception_ptr &error);
    // For each call, innermost first: {"c": class, "m": method with its parameters, "f": null, as the file is unknown}.
    // Returns null for an error without a stack.
    static List StackTraceAsData(const std::exception_ptr &error);
};

}
