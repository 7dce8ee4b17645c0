#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

struct GameControllerUtils {
    // The trigger that leads there.
    static constexpr std::string_view WAIT_FOR_INPUT_STATE = "WaitForInput";

    // Closes whatever is open on the map and brings that to rest. A level is not left by it.
    static void SkipToWaitForInputState(const Action &waitForInputStateCallback = {});
    // The same where popups greet the player on the map, and he has chosen in one of them what is to come next.
    static void EndGreeting();
    static void HandleSkippedToWaitForInputState(const Action &callback);
    // From the card before a level until that is loaded.
    static bool IsOnTheWayToLevel();
};

}
