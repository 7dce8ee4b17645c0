#pragma once

#include "CommonSdk/Utils/SharedSignal.h"

#include <string>

namespace Kelvane::CommonSdk {

// The events of the app as a whole: its frames, pauses and messages from the phone's native side. They are raised on
// the main thread.
class ICommonAppBehavior {
public:
    template <typename... Args>
    using Event = SharedSignal<ICommonAppBehavior, Args...>;

    virtual ~ICommonAppBehavior() = default;

    Event<> OnUpdate;
    Event<> OnLateUpdate;
    Event<> OnFixedUpdate;
    Event<> OnPause;
    Event<> OnResume;
    Event<const std::string &> OnNativeMessage;

    virtual bool IsPaused() const = 0;

protected:
    // Lets subclasses raise the events.
    template <typename... Args>
    static void Raise(const Event<Args...> &event, const std::type_identity_t<Args> &...args) {
        event.Raise(args...);
    }
};

// Raises only the events of pauses. Subclasses that are tied to an engine raise the others.
class CommonAppBehavior : public ICommonAppBehavior {
public:
    // Pausing a paused app does nothing, and neither does resuming a running one.
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }
    bool IsPaused() const override { return paused; }

protected:
    void SetPaused(bool isPaused) {
        if (paused.exchange(isPaused) != isPaused)
            Raise(isPaused ? OnPause : OnResume);
    }

private:
    std::atomic<bool> paused = false;
};

}
