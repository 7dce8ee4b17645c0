#pragma once

#include "CommonSdk/Executor/MainThread.h"

namespace Kelvane::CommonSdk {

// An app whose frames and native messages are triggered by the test.
struct SteppedApp : CommonAppBehavior {
    void Step() { Raise(OnUpdate); }
    void ReceiveNativeMessage(const std::string &message) { Raise(OnNativeMessage, message); }
};

// The main-thread executor, with a clock that stands still between frames.
struct SteppedExecutor {
    explicit SteppedExecutor(int framesPerCheck = 1)
        : thread(std::make_shared<MainThread>(app, TimeFunctions::Instance(), framesPerCheck)),
          executor(std::make_shared<MainThreadExecutor>(TimeFunctions::Instance(), thread)) {}

    IExecutor &operator*() const { return *executor; }
    IExecutor *operator->() const { return executor.get(); }

    void Step() { app.Step(); }
    void StepAt(int64_t milliseconds) {
        clock.SetUtcNow(DateTime::FromUnixMilliseconds(milliseconds));
        Step();
    }

    ManualClock clock{DateTime::FromUnixMilliseconds(1000)};
    SteppedApp app;
    std::shared_ptr<MainThread> thread;
    std::shared_ptr<IExecutor> executor;
};

}
