#pragma once

#include "Foundation/Value.h"

namespace gs::state {

// What an operation may use besides the state: nothing so far.
class SyncOpServices {
public:
    virtual ~SyncOpServices() = default;
};

// An operation on the player's state, such as UpdateCurrencyOp. StateManager::SyncOp creates one by name for every
// call, so each class needs a DESCRIBED_TYPE.
class SyncOp {
public:
    virtual ~SyncOp() = default;
    // Changes the state in place. It is a copy, which is dropped if this throws.
    virtual void Execute(const Dictionary &state, const Dictionary &params, SyncOpServices &services) = 0;
};

}
