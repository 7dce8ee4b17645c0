#pragma once

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Waits for what only content can bring about, such as an animator's state or the call of a clip. What never comes
// would lock the game, so after ten seconds it goes on, with an error in the log that says what was missing.
//
//     const Delegate<bool()> isIdle(this, &Crown::IsIdle);
//     co_await WaitForContent(isIdle, "the crown's state Idle");
Routine WaitForContent(Delegate<bool()> hasCome, const char *what);

}
