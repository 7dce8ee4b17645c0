#pragma once

#include "Foundation/Value.h"

namespace gs::analytics {

// Adds the further values, which may be null. They replace existing values under the same keys.
inline void Overlay(const Dictionary &values, const Dictionary &further) {
    if (!further)
        return;
    for (const auto &[key, value] : further)
        values.Set(key, value);
}

}
