/*
 * Sends an unconfirmed local profile again, one attempt at a time and at most once per cooldown.
 */
#include "WendalPlayerProfileSdk/PlayerProfileDirtyWatcher.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "WendalPlayerProfileSdk/WendalPlayerProfile.h"

namespace Kelvane::WendalPlayerProfileSdk {

namespace {

// Times are in milliseconds.
struct Attempts : Target {
    static constexpr int64_t cooldown = 10'000;
    int64_t lastRun = 0;
    bool isRetrying = false;
};
constinit ProcessWide<Attempts> attempts;

}

void PlayerProfileDirtyWatcher::CheckIfDirtyAndUpdateIfNeeded() {
    const int64_t now = DateTime::UtcNow().UnixMilliseconds();
    const std::shared_ptr<IWendalPlayerProfile> service = WendalPlayerProfile::Service();
    Attempts &state = attempts.Get();
    // After a start at 50'000, the next is possible from 60'000.
    if (!service->isDirty() || state.isRetrying || now < state.lastRun + Attempts::cooldown)
        return;
    state.lastRun = now;
    // Set before the call, because a future that finishes at once would otherwise clear it too
    // early. Finally clears it after failures too.
    state.isRetrying = true;
    service->RetryUpdatePlayerFromLocal()
        ->Then([] { Console::Log("Backend updated with local offline profile"); })
        ->Catch([](const std::exception_ptr &error) { Console::Error(MessageOf(error)); })
        ->Finally({&state, [&state] { state.isRetrying = false; }});
}

}
