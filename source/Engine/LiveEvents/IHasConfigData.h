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

    // A key with dots is a path. What is missing reads as the default, and so does, after an error in the log, what
    // does not convert; null reads as 0, false or nothing. T is bool, a number, a text, a list or a dictionary.
    template <typename T>
    T ConfigData(std::string_view key, const std::type_identity_t<T> &defaultValue) const;
};

}
