#pragma once

#include "Hostside/Frames/Routine.h"

#include <memory>

namespace Tarrowby {

// Waits for something that depends on content, such as an animator's state or a call from a clip. After ten seconds it
// logs an error with `what`, and goes on, so that the game doesn't get stuck.
//
//     const Delegate<bool()> isIdle(this, &Crown::IsIdle);
//     co_await WaitForContent(isIdle, "the crown's state Idle");
Routine WaitForContent(Delegate<bool()> hasCome, const char *what);

// A callback that depends on content, such as the one at a clip's end. Came waits for the call, but goes on after ten
// seconds, with an error in the log.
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
