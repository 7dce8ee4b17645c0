#pragma once

#include "Foundation/Value.h"

#include <string_view>
#include <type_traits>

namespace Norvex {

// A model whose configuration carries values of the designers' own.
class IHasConfigData {
public:
    virtual ~IHasConfigData() = default;
    // The tree itself, or none. Don't change it.
    virtual Dictionary ConfigTree() const = 0;

    // A key with dots is a path. The default stands for what is missing: null reads as 0, false or nothing, and what
    // does not convert is a DataError. T is bool, a whole number, float, double, a text, a list or a dictionary.
    template <typename T>
    T ConfigData(std::string_view key, const std::type_identity_t<T> &defaultValue) const;
};

}
