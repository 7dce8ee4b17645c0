#pragma once

namespace Norvex {

// Writes all data of the client to this device before it returns, as at a pause. Returns whether that succeeded.
bool WriteClientStore();
// Like WriteClientStore, but first applies the changes of the player's state. Call this before a server or another
// record marks rewards or purchases as granted. Otherwise the player would lose them if the app is killed in between.
bool WritePlayerState();

}
