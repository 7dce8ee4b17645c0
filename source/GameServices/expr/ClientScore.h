#pragma once

#include "GameServices/OptionalText.h"

namespace gs::backend {
class Backend;
}
namespace gs::state {
class StateManager;
}
namespace gs::system {
class TimeService;
}

namespace gs::expr {

class Parser;

// What competitions and leaderboards need to report a score: who plays, and what an expression makes of his state.
struct ClientScore {
    // The social id, or else the client id.
    OptionalText UserId() const;
    // None where the evaluation fails. An expression that does not compile throws.
    std::optional<int64_t> Evaluate(std::string_view expression) const;

    backend::Backend &backend;
    state::StateManager &stateMgr;
    const system::TimeService &time;
    Parser &parser;
};

}
