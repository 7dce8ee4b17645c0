#pragma once

namespace Tarrowby {

// From now on, the terminal shows one line for all errors of a full or read-only disk, where the store, the
// preferences, the backend and every cache would each report their own. Call this after the data folder is chosen.
void TellOfUnwritableDiskOnce();

}
