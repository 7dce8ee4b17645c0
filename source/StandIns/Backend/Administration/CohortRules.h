#pragma once

#include "StandIns/Backend/Frame.h"

#include <optional>

namespace StandIns {

// Decides which cohorts a player belongs to, by the player's state and the client's description of itself. A rule that
// the backend can't check counts as met.
//
// A cohort's expressions are in the same language as those of quests. They read the player's state, and the client's
// description as "client". In lists of levels or times, "10-20", "10-" and "-20" are ranges. App versions may be
// conditions such as {">=": "1.2"}.
class CohortRules {
public:
    CohortRules(Frame &frame, const std::string &player);

    // False until the client has first described itself.
    bool AreKnown() const { return bool(client); }
    // The id by which device groups and A/B tests know the player. `kind` says which of his ids, such as "devices" or
    // "ostrel".
    std::string Identifier(std::string_view kind) const;

    bool Includes(const Dictionary &cohort);
    bool AreAllMet(const std::vector<std::string> &expressions);

private:
    // Returns a null Value if the expression finds nothing, and nullopt if it fails.
    std::optional<Value> Evaluate(std::string_view expression);
    Value Fact(std::string_view expression) { return Evaluate(expression).value_or(Value()); }

    Frame &frame;
    const std::string player;
    const Dictionary client;
    // The player's state, which is read when it is first needed.
    std::optional<Dictionary> state;
};

}
