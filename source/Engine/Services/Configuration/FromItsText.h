#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Numbers.h"

namespace Norvex {

// For ConfigReader::ReadWith: parses a number from the value's text. What does not parse changes nothing, so a whole
// number takes "20" and 20.0, but not 20.5.
template <Number T>
auto FromItsText(T &field) {
    return [&field](const Value &value) {
        field = TryParse<T>(TryConvert<std::string>(value).value_or("")).value_or(field);
    };
}

}
