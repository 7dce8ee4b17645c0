#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// A tool that runs the game inside itself, such as the workbench, does this in place of the system. Without one both
// are empty.
struct GameHost {
    Action restart;
    // The game wants to end.
    Action quit;

    static GameHost &Current();
};

}
