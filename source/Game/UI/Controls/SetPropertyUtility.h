#pragma once

#include "Foundation/Target.h"

namespace Tarrowby {

struct SetPropertyUtility {
    // For setters that do more only after a change: tells whether there was one.
    template <typename T>
    static bool SetClass(Ref<T> &currentValue, std::type_identity_t<T> *newValue) {
        return std::exchange(currentValue, newValue) != newValue;
    }
};

}
