#pragma once

#include "Foundation/Value.h"

#include <string_view>
#include <type_traits>

namespace Norvex {

// A model whose configuration has additional values, set by designers.
class IHasConfigData {
public:
    virtual ~IHasConfigData() = default;
    // Returns the configuration's additional values. The dictionary is not a copy, so don't change it. May be null.
    virtual Dictionary ConfigTree() const = 0;

    // Returns the value under this key (dots lead into nested dictionaries), or the default if the key is missing. If
    // the value can't be converted, logs an error and returns the default; null reads as 0, false or empty. T is a
    // bool, number, text, list or dictionary.
    template <typename T>
    T ConfigData(std::string_view key, const std::type_identity_t<T> &defaultValue) const;
};

}
