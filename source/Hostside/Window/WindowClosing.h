#pragma once

#include "Foundation/Signal.h"

namespace Hostside {

// Whoever has something to say before the user closes the window.
class WindowClosing {
public:
    // There is one at most. False keeps the window open, and the Stage can still be asked to quit later.
    using Question = Delegate<bool()>;
    static void SetQuestion(Question question);
    static bool IsAllowed();
};

}
