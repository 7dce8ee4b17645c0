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

// What competitions and leaderboards need to report a score: the player's id, and the value of an expression over his
// state.
struct ClientScore {
    // The social id, or else the client id.
    OptionalText UserId() const;
    // Returns nullopt if the evaluation fails. Throws if the expression does not compile.
    std::optional<int64_t> Evaluate(std::string_view expression) const;

    backend::Backend &backend;
    state::StateManager &stateMgr;
    const system::TimeService &time;
    Parser &parser;
};

}
