#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Numbers.h"

namespace Norvex {

// For ConfigReader::ReadWith: parses the value's text as a number. If that fails, the field stays as it is: a whole
// number accepts "20" and 20.0, but not 20.5.
template <Number T>
auto FromItsText(T &field) {
    return [&field](const Value &value) {
        field = TryParse<T>(TryConvert<std::string>(value).value_or("")).value_or(field);
    };
}

}
