#pragma once

namespace Tarrowby {

class Tour;

// What the player owns, so that tours can tell whether he gets what he has paid for or earned.
namespace Purse {

// Before each tap. One on a popup of rewards changes nothing: they are his already.
void Remember(Tour &tour);

}

}
