#pragma once

#include "Foundation/Value.h"

namespace gs::analytics {

// The further values, which may be none, replace what stands under the same keys.
inline void Overlay(const Dictionary &values, const Dictionary &further) {
    if (!further)
        return;
    for (const auto &[key, value] : further)
        values.Set(key, value);
}

}
