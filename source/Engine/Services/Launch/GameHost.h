#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// Callbacks of a tool that runs the game inside itself, such as the workbench, instead of restarting or ending the
// program. Without such a tool both are empty.
struct GameHost {
    Action restart;
    // Called when the game wants to end.
    Action quit;

    static GameHost &Current();
};

}
