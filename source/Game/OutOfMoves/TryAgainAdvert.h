#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// The advert that may play when a player with no moves left closes the offer of more moves, or the popup for quitting
// the level.
struct TryAgainAdvert {
    static bool HasNoMovesLeft();
    // Calls goOn after the advert, however it ended, or at once if there is none.
    static void PlayThen(const Action &goOn);
};

}
