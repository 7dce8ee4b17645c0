#pragma once

#include <string>

namespace Tarrowby {

// Makes the player a new one: all that is stored on this device goes, and his state becomes that of the file. Whoever
// calls this restarts the game.
void RestoreBaseState(const std::string &baseState);

}
