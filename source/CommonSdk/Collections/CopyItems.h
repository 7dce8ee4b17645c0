#pragma once

#include "Foundation/Errors.h"

#include <span>

namespace Kelvane::CommonSdk {

// The implementation of every collection's CopyTo. If the items don't fit, it throws an OutOfRangeError and copies
// none.
template <typename T>
void CopyItems(const auto &items, size_t count, std::span<T> array, size_t arrayIndex) {
    if (arrayIndex > array.size() || count > array.size() - arrayIndex)
        throw OutOfRangeError("The items do not fit into the array");
    for (const auto &item : items) {
        if constexpr (requires { array[0] = item; })
            array[arrayIndex++] = item;
        else
            array[arrayIndex++] = T(item.key, item.value);
    }
}

}
