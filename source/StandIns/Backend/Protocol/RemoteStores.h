#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The stores of clients that can keep no files. A client gets the whole store when it starts, and may change it until
// another client opens it. Its requests ("rsc") bring deltas, or the whole store if the last answer had no version.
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
