#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

struct GameControllerUtils {
    // The trigger that takes the game's flow to GameControllerState::WAIT_FOR_INPUT_STATE, where the map waits for the
    // player.
    static constexpr std::string_view WAIT_FOR_INPUT_STATE = "WaitForInput";

    // Closes whatever is open on the map and brings the map to rest. Doesn't leave a level.
    static void SkipToWaitForInputState(const Action &waitForInputStateCallback = {});
    // Calls SkipToWaitForInputState if popups are greeting the player on the map. For when he has chosen what comes
    // next.
    static void EndGreeting();
    static void HandleSkippedToWaitForInputState(const Action &callback);
    // True from the popup before a level until the level is loaded.
    static bool IsOnTheWayToLevel();
};

}
