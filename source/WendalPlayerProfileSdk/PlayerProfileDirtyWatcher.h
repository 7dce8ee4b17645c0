#pragma once

namespace Kelvane::WendalPlayerProfileSdk {

// Sends a change of the own profile again that has not reached the service.
struct PlayerProfileDirtyWatcher {
    // One attempt at a time, and at most one in ten seconds.
    static void CheckIfDirtyAndUpdateIfNeeded();
};

}
