#pragma once

namespace Tarrowby {

// Whether the servers have told what the player has done with other devices, since the start or the last return to the
// game. Also where nobody could tell.
bool IsStateFresh();

}
