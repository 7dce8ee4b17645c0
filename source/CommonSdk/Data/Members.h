#pragma once

#include "Foundation/Numbers.h"
#include "Foundation/Value.h"

namespace Kelvane::CommonSdk {

// Visits the members of a dictionary or the items of a list, with their keys or indices. Any other value has none.
template <typename Visit>
void ForEachMember(const Value &value, Visit visit) {
    if (value.IsDictionary())
        for (const auto &[key, member] : value.AsDictionary())
            visit(std::string_view(key), member);
    else if (value.IsList())
        for (size_t i = 0; i < value.AsList().Count(); ++i)
            visit(std::string_view(ToText(i)), value.AsList()[i]);
}

}
