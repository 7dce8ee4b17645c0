#pragma once

#include "Foundation/Value.h"

namespace gs::util {

// Errors as trees, for log records.
class ErrorUtils {
public:
    // {"t": type, "m": message, "s": stack}
    static Dictionary ErrorAsData(const std::exception_ptr &error);
    // For each call, innermost first: {"c": class, "m": method with its parameters, "f": null}. "f" stands for the
    // file, which the program does not know. Returns null for an error without a stack.
    static List StackTraceAsData(const std::exception_ptr &error);
};

}
