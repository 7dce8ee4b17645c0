#pragma once

#include "Hostside/Frames/Console.h"

namespace Hostside {

// Where the console's entries are printed.
class Terminal {
public:
    // Says whether an entry is printed; the console's handlers get it either way. It is asked on the thread that writes
    // the entry, for one at a time.
    using Filter = bool (*)(const ConsoleEntry &entry);
    // It stays when the process state is reset. None prints all.
    static void SetFilter(Filter filter);
};

}
