#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Used when a player's state is given up: adds to another state what he bought for money and hasn't used up.
struct LeftPurchases {
    static bool AreIn(const Dictionary &state);
    // The parts of the state that HandOver needs.
    static Dictionary PartsOf(const Dictionary &state);
    // Adds the purchases in "leaving" to the state "present", except those that it has already. Returns whether any
    // were added.
    static bool HandOver(const Dictionary &leaving, const Dictionary &present);
    // Does the same as HandOver, but between two states of one player. Both may have the same season passes, so only
    // those that are missing in `present` are added.
    static bool HandOverOwn(const Dictionary &leaving, const Dictionary &present);
};

}
