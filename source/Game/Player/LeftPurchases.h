#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Finds what is left of purchases for money in a state that is being given up, and hands it over to another state.
struct LeftPurchases {
    static bool AreIn(const Dictionary &state);
    // The parts of the state that HandOver needs.
    static Dictionary PartsOf(const Dictionary &state);
    // Adds the purchases in "leaving" to the state "present", except those that it has already. Returns whether any
    // were added.
    static bool HandOver(const Dictionary &leaving, const Dictionary &present);
    // Does the same as HandOver, for two states of one player. Both may have the same season passes, so only the passes
    // that "present" lacks are added.
    static bool HandOverOwn(const Dictionary &leaving, const Dictionary &present);
};

}
