#pragma once

#include <source_location>
#include <string>

namespace Norvex {

// The names of the function at a place in the source, as traces show them.
class MethodBaseExt {
public:
    // Without its namespace. Within a lambda it is a mark that says so.
    static std::string CleanClassName(const std::source_location &place);
    // Within a lambda, that of the function around it.
    static std::string CleanName(const std::source_location &place);
    // "TypedLogger.Warn"
    static std::string CleanFullName(const std::source_location &place) {
        return CleanClassName(place) + "." + CleanName(place);
    }
};

}
