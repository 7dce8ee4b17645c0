#pragma once

#include "Foundation/Types.h"

#include <algorithm>

// Lists the members of described enumerations, for selection lists.
namespace Norvex::EnumExtensions {

// All members, in ascending order.
template <Enumeration E>
std::vector<E> GetValues() {
    std::vector<E> values;
    for (const EnumType::Item &item : EnumType::Of<E>().Items())
        values.push_back(E(item.number));
    std::ranges::sort(values);
    return values;
}

// The member's description, which a function `std::string_view DescriptionOf(E)` beside the enumeration returns. If it
// is missing or empty, the member's name. Throws an ArgumentError if the value is not a single member.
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
