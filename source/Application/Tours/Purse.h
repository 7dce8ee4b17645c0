#pragma once

namespace Tarrowby {

class Tour;

// What the player owns, so that tours can tell whether he gets what he has paid for or earned.
namespace Purse {

// Remembers the player's state before each tap. Taps on a popup of rewards are left out, since the rewards are the
// player's already.
void Remember(Tour &tour);

}

}
