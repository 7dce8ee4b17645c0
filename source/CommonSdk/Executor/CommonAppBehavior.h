#pragma once

#include "CommonSdk/Utils/SharedSignal.h"

#include <string>

namespace Kelvane::CommonSdk {

// What happens to the app as a whole: its frames, pauses and messages from the phone's native side. The events are
// raised on the main thread.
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
    // For those who bring the events in.
    template <typename... Args>
    static void Raise(const Event<Args...> &event, const std::type_identity_t<Args> &...args) {
        event.Raise(args...);
    }
};

// Knows pauses only; the other events are for a derived class that is tied to an engine.
class CommonAppBehavior : public ICommonAppBehavior {
public:
    // Each does nothing in the state that it leads to.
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
