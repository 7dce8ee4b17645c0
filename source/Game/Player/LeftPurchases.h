#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// What is left of what a player has paid for with money, in a state that doesn't go on.
struct LeftPurchases {
    static bool AreIn(const Dictionary &state);
    // As much of the state as tells them.
    static Dictionary PartsOf(const Dictionary &state);
    // Lays them over the present state, but for those that it has. Tells whether there were any.
    static bool HandOver(const Dictionary &leaving, const Dictionary &present);
    // The same where both are states of one player: what he had before he used a second device is in each of them.
    static bool HandOverOwn(const Dictionary &leaving, const Dictionary &present);
};

}
