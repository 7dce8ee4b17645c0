#pragma once

#include "Hostside/Frames/Console.h"

namespace Hostside {

// Where the console's entries are printed.
class Terminal {
public:
    // Returns whether an entry is printed; the console's handlers get it either way. Called on the thread that writes
    // the entry, for one entry at a time.
    using Filter = bool (*)(const ConsoleEntry &entry);
    // The filter stays when the process state is reset. Null prints everything.
    static void SetFilter(Filter filter);
};

}
