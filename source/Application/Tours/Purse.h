#pragma once

#include <cstdint>
#include <optional>

namespace Tarrowby {

class Tour;

// What the player owns, so that tours can tell whether he gets what he has paid for or earned.
namespace Purse {

// Remembers the player's state, to tell later what a tap has changed. Must be called before each tap. Does nothing
// while a popup shows rewards, since it was an earlier tap that brought them.
void Remember(Tour &tour);
// Nothing while no game runs.
std::optional<int64_t> Coins();

}

}
