#pragma once

namespace Tarrowby {

// Makes the backend accept this state after the player was taken back to an earlier one. Otherwise the backend keeps
// the state that has got furthest, and may undo it.
void InsistOnState();

}
