#pragma once

namespace Norvex {

// Has all that the client remembers written to this device before it returns, as at a pause. Whether that succeeded.
bool WriteClientStore();
// The same with what was changed in the player's state. For goods of which others are about to learn: a server that is
// told, or a record elsewhere, could else outlast them.
bool WritePlayerState();

}
