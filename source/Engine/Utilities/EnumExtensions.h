#pragma once

#include "Foundation/Types.h"

#include <algorithm>

// The members of described enumerations, for lists that people choose from.
namespace Norvex::EnumExtensions {

// All of them, ascending.
template <Enumeration E>
std::vector<E> GetValues() {
    std::vector<E> values;
    for (const EnumType::Item &item : EnumType::Of<E>().Items())
        values.push_back(E(item.number));
    std::ranges::sort(values);
    return values;
}

// What a function `std::string_view DescriptionOf(E)` beside the enumeration says of the member; its name where that is
// nothing. A value that is no single member is an ArgumentError.
template <Enumeration E>
std::string GetDescription(E member) {
    if (std::ranges::count(EnumType::Of<E>().Items(), int32_t(member), &EnumType::Item::number) == 0)
        throw ArgumentError(NameOf(member) + " is no member of " + EnumType::Of<E>().FullName());
    if constexpr (requires { DescriptionOf(member); })
        if (const std::string_view description = DescriptionOf(member); !description.empty())
            return std::string(description);
    return NameOf(member);
}

}
