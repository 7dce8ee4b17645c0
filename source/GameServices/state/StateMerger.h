#pragma once

#include "Foundation/Value.h"

namespace gs::state {

// Merges the trees of two devices of a player, which have gone on from the same tree. The backend has taken that of the
// other device, and the game decides which of this device's changes to keep.
class StateMerger {
public:
    virtual ~StateMerger() = default;
    // Adds to `present` what this device has changed between `former` and `own`. Branches of `own` may be reused, but
    // not those of `former`, which is null if this device has lost it.
    virtual void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const = 0;
};

}
