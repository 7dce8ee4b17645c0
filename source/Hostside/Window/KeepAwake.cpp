/*
 * Turns off SDL's screen saver, and later restores it only if it was on.
 */
#include "Hostside/Window/KeepAwake.h"

#include <SDL.h>

namespace Hostside {

KeepAwake::KeepAwake() : couldSleep(SDL_IsScreenSaverEnabled()) { SDL_DisableScreenSaver(); }

KeepAwake::~KeepAwake() {
    if (couldSleep)
        SDL_EnableScreenSaver();
}

}
