#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

struct GameControllerUtils {
    // The trigger that leads to the map at rest.
    static constexpr std::string_view WAIT_FOR_INPUT_STATE = "WaitForInput";

    // Closes whatever is open on the map and brings the map to rest. Doesn't leave a level.
    static void SkipToWaitForInputState(const Action &waitForInputStateCallback = {});
    // Does the same as SkipToWaitForInputState, but only while popups greet the player on the map: he has chosen in one
    // of them what comes next.
    static void EndGreeting();
    static void HandleSkippedToWaitForInputState(const Action &callback);
    // True from the popup before a level until the level is loaded.
    static bool IsOnTheWayToLevel();
};

}
