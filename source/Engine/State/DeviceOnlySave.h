#pragma once

#include "Foundation/Value.h"

namespace Norvex {

class FileStoreV3;

// Before the game went online, the player's state was the entry "LocalClient". As long as the state manager has saved
// none of its own, that tree becomes the descriptor's "state0", so it is saved and uploaded like a new player's. The
// old entry goes only at a start that can read the new one: a kill or a full disk in between loses nothing.
void TakeOverDeviceOnlySave(FileStoreV3 &store, const Dictionary &descriptor);

}
