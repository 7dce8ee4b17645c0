#pragma once

#include "Foundation/Value.h"

namespace gs::state {

// Two devices of a player have gone on from the same tree, and the backend has taken that of the other one. The game
// knows what is left of this one's.
class StateMerger {
public:
    virtual ~StateMerger() = default;
    // Lays over the present tree what this device has made of the former one. Branches of its own tree may be taken
    // along, but the former one belongs to others. It is none where this device has lost it.
    virtual void LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const = 0;
};

}
