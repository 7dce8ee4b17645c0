#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The stores of clients that can keep no files ("rsc"). A store comes down whole with the start, which makes that
// client its agent; changes go up as deltas, and an answer without a version asks for the whole store.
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
