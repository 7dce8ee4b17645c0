#pragma once

#include "Foundation/Value.h"

namespace Kelvane::CommonSdk {

// Puts the entries of `above` into `below`. Dictionaries are merged at every level; lists and single values are
// replaced.
inline void LayOver(const Dictionary &below, const Dictionary &above) {
    for (const auto &[key, value] : above) {
        Value *const place = below.Find(key);
        if (place && place->IsDictionary() && value.IsDictionary())
            LayOver(place->AsDictionary(), value.AsDictionary());
        else
            below.Set(key, value);
    }
}

}
