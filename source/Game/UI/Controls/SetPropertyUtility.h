#pragma once

#include "Foundation/Target.h"

namespace Tarrowby {

struct SetPropertyUtility {
    // Sets the value, and returns whether it has changed. For setters that do more only after a change.
    template <typename T>
    static bool SetClass(Ref<T> &currentValue, std::type_identity_t<T> *newValue) {
        return std::exchange(currentValue, newValue) != newValue;
    }
};

}
