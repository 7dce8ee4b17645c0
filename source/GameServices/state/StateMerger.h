#pragma once

#include "Foundation/Value.h"

namespace gs::state {

// Merges the trees of two devices of a player, which were the same until both devices changed them. The backend has the
// other device's tree already, and the game decides which of this device's changes to add.
class StateMerger {
public:
    virtual ~StateMerger() = default;
    // Adds to `present` what this device has changed between `former` and `own`. Branches of `own` may be reused, but
    // not those of `former`, which is null if this device has lost it.
    virtual void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const = 0;
};

}
