#pragma once

#include "Foundation/Signal.h"

namespace Hostside {

// Lets the program ask the user before the window closes.
class WindowClosing {
public:
    // Called when the user closes the window. Returning false keeps it open; Stage::AskToQuit() can still end the
    // program later. There is at most one question.
    using Question = Delegate<bool()>;
    static void SetQuestion(Question question);
    static bool IsAllowed();
};

}
