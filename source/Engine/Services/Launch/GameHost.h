#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// Callbacks that replace restarting and ending the program. They are set by a tool that runs the game inside itself,
// such as the workbench. Without such a tool both are empty.
struct GameHost {
    Action restart;
    // Called when the game wants to end.
    Action quit;

    static GameHost &Current();
};

}
