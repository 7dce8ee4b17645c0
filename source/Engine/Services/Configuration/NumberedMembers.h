#pragma once

#include "Foundation/Numbers.h"
#include "Foundation/Value.h"

namespace Norvex {

// Calls the function for each member of a dictionary whose name is a whole number. Does nothing if the value is no
// dictionary.
void ForEachNumberedMember(const Value *value, const std::invocable<int32_t, const Value &> auto &read) {
    if (!value || !value->IsDictionary())
        return;
    for (const auto &[name, member] : value->AsDictionary()) {
        if (const std::optional<int32_t> number = TryParse<int32_t>(name))
            read(*number, member);
    }
}

}
