#pragma once

#include "Foundation/Value.h"

namespace Norvex {

class FileStoreV3;

// Keeps the progress of players who began before the game had a backend.
//
// Their state is in the store's entry "LocalClient". As long as the state manager has saved no state of its own, the
// old state replaces "state0" in `descriptor`, the state with which new players begin. So it is saved and uploaded like
// theirs. The old entry is deleted only at a start that can read the new state, so a kill or a full disk loses nothing.
void TakeOverDeviceOnlySave(FileStoreV3 &store, const Dictionary &descriptor);

}
