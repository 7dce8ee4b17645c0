#pragma once

#include "Foundation/Signal.h"

namespace Hostside {

// Lets the program ask the user before the window closes.
class WindowClosing {
public:
    // Called before the window closes. Returning false keeps the window open, and the Stage can still be asked to quit
    // later. There is at most one question.
    using Question = Delegate<bool()>;
    static void SetQuestion(Question question);
    static bool IsAllowed();
};

}
