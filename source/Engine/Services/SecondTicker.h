#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

#include <vector>

namespace Norvex {

// Ticks about once a second of game time. All visible countdowns share it, and read the time themselves.
class SecondTicker : public Target {
public:
    SecondTicker();

    Signal<SecondTicker> OnSecond;
    // Calls the callback about once a second, until it is passed to Leave or its object is destroyed. If another
    // callback passes it to Leave, it may still be called in that second. Calling Follow again makes no difference.
    // With `follows` false, does the same as Leave. Both are safe when the app ends.
    static void Follow(const Action &tick, bool follows = true);
    static void Leave(const Action &tick) { Follow(tick, false); }
    // Leaves with all callbacks of the object.
    static void LeaveAll(const Target &object);

    static void Describe(TypeDescription<SecondTicker> type);

private:
    Routine Run();
    void Tick();

    // Every callback that was passed to Follow, also those that have left.
    std::vector<Action> followers;
};

}
