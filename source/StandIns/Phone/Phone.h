#pragma once

#include <string>

namespace StandIns {

// Lets tests and tours bring about what a phone does of its own accord. The phone also restarts the game when the game
// asks for that: it loads the reset scene, so that the process and the backend in it live on.
struct Phone {
    static void RunLowOnMemory();
    // Tells the game that an interstitial is shown, though nothing is seen.
    static void DisplayInterstitial();

    // What the phone has been told since the process began.
    struct Notes {
        std::string icon;
        // How often the phone was asked to let the player rate the app.
        int reviewRequests = 0;
        // How often the consent prompt was started, whether it had to ask or not.
        int consentPrompts = 0;
    };
    static Notes &Told();
};

}
