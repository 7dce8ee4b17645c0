#pragma once

namespace Tarrowby {

class Tour;

// What the player owns, so that tours can tell whether he gets what he has paid for or earned.
namespace Purse {

// Must be called before each tap, to remember the player's state. Ignores taps on a popup of rewards, since the rewards
// are the player's already.
void Remember(Tour &tour);

}

}
