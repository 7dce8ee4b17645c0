#pragma once

#include "Foundation/Value.h"

namespace gs::util {

// Errors as trees, for log records.
class ErrorUtils {
public:
    // {"t": type, "m": message, "s": stack}
    static Dictionary ErrorAsData(const std::exception_ptr &error);
    // For each call, innermost first, {"c": class, "m": method with its parameters, "f": file}. The program does not
    // know its files and lines. None for an error without a stack.
    static List StackTraceAsData(const std::exception_ptr &error);
};

}
