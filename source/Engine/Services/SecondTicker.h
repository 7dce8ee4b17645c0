#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// Ticks about once a second of game time. All visible countdowns share it, and read the time themselves.
class SecondTicker : public Target {
public:
    SecondTicker();

    Signal<SecondTicker> OnSecond;
    // Adds the callback, which is called once a second, even if it was added several times. With `follows` false,
    // removes it.
    void Follow(const Action &tick, bool follows = true);

    static void Describe(TypeDescription<SecondTicker> type);

private:
    Routine Run();
    void Tick();
};

}
