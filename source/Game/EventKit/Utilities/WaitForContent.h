#pragma once

#include "Hostside/Frames/Routine.h"

#include <memory>

namespace Tarrowby {

// Waits for what only content can bring about, such as an animator's state or the call of a clip. What never comes
// would lock the game, so after ten seconds it goes on, with an error in the log that says what was missing.
//
//     const Delegate<bool()> isIdle(this, &Crown::IsIdle);
//     co_await WaitForContent(isIdle, "the crown's state Idle");
Routine WaitForContent(Delegate<bool()> hasCome, const char *what);

// A call that content owes, such as that of a clip's end. Who waits for it goes on after ten seconds, with an error.
//
//     const OwedCall dance("grandfather's dance");
//     grandfather->Dance(dance.Call());
//     co_await dance.Came();
class OwedCall {
public:
    explicit OwedCall(const char *what) : what(what) {}
    Action Call() const {
        return [come = come] { *come = true; };
    }
    Routine Came() const {
        return WaitForContent([come = come] { return *come; }, what);
    }

private:
    std::shared_ptr<bool> come = std::make_shared<bool>(false);
    const char *what;
};

}
