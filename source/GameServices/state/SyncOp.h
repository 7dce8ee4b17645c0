#pragma once

#include "Foundation/Value.h"

namespace gs::state {

// What an operation may use besides the state: nothing so far.
class SyncOpServices {
public:
    virtual ~SyncOpServices() = default;
};

// A named change of the player's state, for the StateManager's first protocol. Each is a described class, of which
// every call creates an object.
class SyncOp {
public:
    virtual ~SyncOp() = default;
    // Changes the state in place. It is a copy, which is dropped if this throws.
    virtual void Execute(const Dictionary &state, const Dictionary &params, SyncOpServices &services) = 0;
};

}
