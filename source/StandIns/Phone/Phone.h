#pragma once

#include <string>

namespace StandIns {

// Lets tests and tours trigger what a phone does by itself. If the game asks for a restart, the phone only loads the
// reset scene, so that the process and the backend in it live on.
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
