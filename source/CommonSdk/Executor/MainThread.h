#pragma once

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Utils/TimeFunctions.h"

#include <map>

namespace Kelvane::CommonSdk {

class FrameTimerTask;

// Runs actions from any thread on the main thread, in the app's frame updates. It is always held by a std::shared_ptr.
class MainThread : public Target, public std::enable_shared_from_this<MainThread> {
public:
    // The actions run only in every framesPerCheck-th frame.
    MainThread(ICommonAppBehavior &commonAppBehavior, std::shared_ptr<const ITimeFunctions> timeFunctions,
               int framesPerCheck = 1);
    ~MainThread() override;

    // An action or a timer that is added during a pass runs in the next pass.
    void ExecuteInUpdate(Action action);
    void StartTimer(std::shared_ptr<FrameTimerTask> timer);

private:
    void Update();
    void RunActions();
    void RunTimers();

    std::shared_ptr<const ITimeFunctions> timeFunctions;
    int framesPerCheck;
    int frameCounter = 0;

    std::mutex mutex;
    std::vector<Action> pendingActions;
    std::vector<std::shared_ptr<FrameTimerTask>> pendingTimers;
    // A member only so that its memory is reused. Empty between the passes.
    std::vector<Action> actionsQueue;
    // The timers by due time. Those with the same time run in the order in which they were started.
    std::multimap<int64_t, std::shared_ptr<FrameTimerTask>> timers;
};

// An action that the main thread runs once, in the first pass after its delay. To repeat it, call Start again.
class FrameTimerTask : public std::enable_shared_from_this<FrameTimerTask> {
public:
    FrameTimerTask(Action action, int64_t delay, std::shared_ptr<const ITimeFunctions> timeFunctions,
                   const std::shared_ptr<MainThread> &thread)
        : action(std::move(action)), delay(delay), timeFunctions(std::move(timeFunctions)), thread(thread) {}

    void Start();
    void Stop() { stopped = true; }
    bool Enabled() const { return !stopped; }

    // The time at which the timer is due, in milliseconds since the epoch.
    int64_t Expiration() const { return expiration; }
    bool Expired(int64_t currentTimeMillis) const { return expiration < currentTimeMillis; }
    // Runs the action if the timer is due and hasn't been stopped.
    void Run(int64_t currentTimeMillis);

private:
    Action action;
    int64_t delay;
    std::shared_ptr<const ITimeFunctions> timeFunctions;
    std::weak_ptr<MainThread> thread;
    std::atomic<int64_t> expiration = 0;
    std::atomic<bool> stopped = true;
};

class MainThreadExecutor : public IExecutor {
public:
    MainThreadExecutor(std::shared_ptr<const ITimeFunctions> timeFunctions, std::shared_ptr<MainThread> thread)
        : timeFunctions(std::move(timeFunctions)), thread(std::move(thread)) {}

protected:
    void Post(Action action) override { thread->ExecuteInUpdate(std::move(action)); }
    Action PostDelayed(int64_t delayMs, Action action) override;

private:
    std::shared_ptr<const ITimeFunctions> timeFunctions;
    std::shared_ptr<MainThread> thread;
};

// Runs work after a delay in milliseconds. New code calls IExecutor::Execute instead.
class ITimerTaskFactory {
public:
    virtual ~ITimerTaskFactory() = default;

    template <std::invocable F>
    auto Create(int64_t delayMs, F function) {
        return Executor().Execute(delayMs, std::move(function));
    }

private:
    virtual IExecutor &Executor() = 0;
};

class SystemTimerTaskFactory : public ITimerTaskFactory {
public:
    explicit SystemTimerTaskFactory(std::shared_ptr<IExecutor> executor) : executor(std::move(executor)) {}

private:
    IExecutor &Executor() override { return *executor; }

    std::shared_ptr<IExecutor> executor;
};

}
