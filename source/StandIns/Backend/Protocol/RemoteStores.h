#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The stores of clients that can keep no files ("rsc"). A client gets the whole store when it starts; from then on,
// only this client can change it. It sends changes as deltas, and an answer without a version asks it for the whole
// store.
class RemoteStores : public Service {
public:
    explicit RemoteStores(Frame &frame);

    // Null for a store that nobody has opened.
    Dictionary Tree(std::string_view key);

private:
    Dictionary Open(const Call &call);
    Dictionary Update(const Call &call);
};

}
