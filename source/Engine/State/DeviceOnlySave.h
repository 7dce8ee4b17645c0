#pragma once

#include "Foundation/Value.h"

namespace Norvex {

class FileStoreV3;

// Lets players who began before the game had a backend keep their progress: puts it in place of "state0" in
// `descriptor`, the state with which new players begin.
//
// The store's old entry is deleted only at a later start, when the new state can be read. So a kill or a full disk
// loses nothing.
void TakeOverDeviceOnlySave(FileStoreV3 &store, const Dictionary &descriptor);

}
