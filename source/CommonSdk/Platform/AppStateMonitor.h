/*
 * Turns the pause and resume events of the app into a state that can be queried and a signal for
 * its changes.
 */
#pragma once

#include "CommonSdk/Executor/CommonAppBehavior.h"

namespace Kelvane::CommonSdk {

struct AppState {
    bool paused = false;
};

class IAppStateMonitor {
public:
    virtual ~IAppStateMonitor() = default;
    virtual AppState State() const = 0;
};

// Tells older callers whether the app is paused. New code subscribes to ICommonAppBehavior itself.
class AppStateMonitor : public IAppStateMonitor, public Target {
public:
    explicit AppStateMonitor(ICommonAppBehavior &appBehavior) {
        appBehavior.OnPause.Add(Delegate(this, &AppStateMonitor::Pause));
        appBehavior.OnResume.Add(Delegate(this, &AppStateMonitor::Resume));
    }
    ~AppStateMonitor() override { EndLife(); }

    AppState State() const override { return {paused}; }

    SharedSignal<AppStateMonitor, const AppStateMonitor &, AppState> AppStateHandler;

private:
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }
    void SetPaused(bool isPaused) {
        // Set before the signal is raised, so that a handler that asks State gets the new value.
        paused = isPaused;
        AppStateHandler.Raise(*this, State());
    }

    // Atomic, so that State can be read on any thread.
    std::atomic<bool> paused = false;
};

}
