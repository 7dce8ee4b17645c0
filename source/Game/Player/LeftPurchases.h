#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Finds what is left of purchases for money in a state that is being given up, and hands it over to another state.
struct LeftPurchases {
    static bool AreIn(const Dictionary &state);
    // The parts of the state that HandOver needs.
    static Dictionary PartsOf(const Dictionary &state);
    // Adds the purchases to the present state, except those that it has already. Returns whether there were any.
    static bool HandOver(const Dictionary &leaving, const Dictionary &present);
    // HandOver for two states of one player. Both may have the same season passes, so only those that the present state
    // lacks are added.
    static bool HandOverOwn(const Dictionary &leaving, const Dictionary &present);
};

}
