#pragma once

#include <string>

namespace StandIns {

// What a phone does of its own accord, for tests and tours to bring about. It also restarts the game when that asks for
// it: by the reset scene, so that the process and the backend in it live on.
struct Phone {
    static void RunLowOnMemory();
    // Nothing is seen; the game is told as if it were.
    static void DisplayInterstitial();

    // What it has been told since the process began.
    struct Notes {
        std::string icon;
        // How often it was asked to let the player rate the app.
        int reviewRequests = 0;
        // How often the consent prompt was started, whether it had to ask or not.
        int consentPrompts = 0;
    };
    static Notes &Told();
};

}
