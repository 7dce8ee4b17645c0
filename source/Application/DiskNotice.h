#pragma once

namespace Tarrowby {

// From now on, the terminal shows one line for all errors of a full or read-only disk, instead of one from each part
// that writes files. Call this after the data folder is chosen.
void TellOfUnwritableDiskOnce();

}
