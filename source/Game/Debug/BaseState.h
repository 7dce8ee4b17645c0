#pragma once

#include <string>

namespace Tarrowby {

// Turns the player into a new one: deletes all that is stored on this device, and gives him the state from the content
// file `baseState`. The caller has to restart the game.
void RestoreBaseState(const std::string &baseState);

}
