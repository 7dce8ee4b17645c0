/*
 * A key acts when it goes down, again after 0.5 of unscaled time and then every 0.04, but only the
 * key pressed last repeats.
 */
#include "Hostside/Window/KeyRepeat.h"

#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"

namespace Hostside {

bool KeyRepeat::IsTyped(KeyCode key) {
    if (Input::WentDown(key)) {
        heldKey = key;
        repeatsIn = 0.5f;
        return true;
    }
    if (heldKey != key || !Input::IsHeld(key) || (repeatsIn -= FrameTime::UnscaledDelta()) > 0)
        return false;
    // Adding instead of setting keeps the overshoot, so the average rate holds.
    repeatsIn += 0.04f;
    return true;
}

}
