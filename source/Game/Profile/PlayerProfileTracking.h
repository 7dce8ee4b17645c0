#pragma once

namespace Tarrowby {

// Tells analytics that the player has looked at his profile, or has changed it.
struct PlayerProfileTracking {
    static void TrackCheckProfile();
    static void TrackUpdateProfile();
};

}
