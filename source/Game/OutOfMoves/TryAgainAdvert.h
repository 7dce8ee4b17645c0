#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// The advert that may come when a player whose moves are over leaves a popup.
struct TryAgainAdvert {
    static bool HasNoMovesLeft();
    // Calls goOn after the advert, however it ended, or at once if there is none.
    static void PlayThen(const Action &goOn);
};

}
