#pragma once

#include <source_location>
#include <string>

namespace Norvex {

// The names of the function and class at a place in the source code, for log lines.
class MethodBaseExt {
public:
    // The class without its namespace. Within a lambda, a text that says so.
    static std::string CleanClassName(const std::source_location &place);
    // Within a lambda, the name of the function around it.
    static std::string CleanName(const std::source_location &place);
    // Returns "TypedLogger.Warn", for example.
    static std::string CleanFullName(const std::source_location &place) {
        return CleanClassName(place) + "." + CleanName(place);
    }
};

}
