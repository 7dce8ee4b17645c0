#pragma once

namespace Kelvane::WendalPlayerProfileSdk {

// Repeats a change of the player's own profile that has not reached the service.
struct PlayerProfileDirtyWatcher {
    // Sends one update at a time, and at most one in ten seconds.
    static void CheckIfDirtyAndUpdateIfNeeded();
};

}
