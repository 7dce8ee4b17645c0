#pragma once

namespace Tarrowby {

// A disk that is full or read-only fails the store, the preferences, the backend and every cache, each with errors of
// its own. From here on the terminal has one line for all of them. Call it once the data folder is chosen.
void TellOfUnwritableDiskOnce();

}
