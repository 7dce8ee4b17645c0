#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// Ticks about once a second of game time. All countdowns share it while they are shown; they read the time themselves.
class SecondTicker : public Target {
public:
    SecondTicker();

    Signal<SecondTicker> OnSecond;
    // Ticks for it once a second however often it is asked to, or no longer.
    void Follow(const Action &tick, bool follows = true);

    static void Describe(TypeDescription<SecondTicker> type);

private:
    Routine Run();
    void Tick();
};

}
