#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

// The advert that may come when a player whose moves are over leaves a popup.
struct TryAgainAdvert {
    static bool HasNoMovesLeft();
    // Goes on when it has ended, however, and at once where none comes.
    static void PlayThen(const Action &goOn);
};

}
