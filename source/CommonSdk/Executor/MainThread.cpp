#include "CommonSdk/Executor/MainThread.h"

#include "CommonSdk/Logging/LoggerManager.h"

#include <algorithm>
#include <limits>

namespace Kelvane::CommonSdk {

namespace {

template <typename F>
void RunGuarded(F function, std::string_view failure) {
    try {
        function();
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        LoggerManager::GetLogger("Kelvane.CommonSdk.Executor.MainThread")
            .Error(error, std::string(failure) + MessageOf(error));
    }
}

}

MainThread::MainThread(ICommonAppBehavior &commonAppBehavior, std::shared_ptr<const ITimeFunctions> timeFunctions,
                       int framesPerCheck)
    : timeFunctions(std::move(timeFunctions)), framesPerCheck(std::max(framesPerCheck, 1)) {
    commonAppBehavior.OnUpdate.Add(Delegate(this, &MainThread::Update));
}

MainThread::~MainThread() { EndLife(); }

void MainThread::ExecuteInUpdate(Action action) {
    if (!action)
        return;
    std::lock_guard lock(mutex);
    pendingActions.push_back(std::move(action));
}

void MainThread::StartTimer(std::shared_ptr<FrameTimerTask> timer) {
    std::lock_guard lock(mutex);
    pendingTimers.push_back(std::move(timer));
}

void MainThread::Update() {
    frameCounter = (frameCounter + 1) % framesPerCheck;
    if (frameCounter != 0)
        return;
    // An action may release all references to this object, so it is kept alive until the end.
    const std::shared_ptr<MainThread> kept = shared_from_this();
    RunActions();
    RunTimers();
}

void MainThread::RunActions() {
    std::vector<Action> actions = std::move(actionsQueue);
    {
        std::lock_guard lock(mutex);
        actions.swap(pendingActions);
    }
    for (const Action &action : actions)
        RunGuarded(action, "Error executing an asynchronous action: ");
    actions.clear();
    actionsQueue = std::move(actions);
}

void MainThread::RunTimers() {
    {
        std::lock_guard lock(mutex);
        for (std::shared_ptr<FrameTimerTask> &timer : pendingTimers) {
            const int64_t expiration = timer->Expiration();
            timers.emplace(expiration, std::move(timer));
        }
        pendingTimers.clear();
    }
    if (timers.empty())
        return;
    const int64_t now = timeFunctions->CurrentTimeMillis();
    while (!timers.empty()) {
        const auto first = timers.begin();
        const std::shared_ptr<FrameTimerTask> timer = first->second;
        if (timer->Enabled() && first->first >= now)
            return;
        timers.erase(first);
        RunGuarded([&] { timer->Run(now); }, "Error executing a HostsideTimerTask: ");
    }
}

void FrameTimerTask::Start() {
    int64_t due = 0;
    if (__builtin_add_overflow(timeFunctions->CurrentTimeMillis(), delay, &due))
        due = std::numeric_limits<int64_t>::max();
    expiration = due;
    stopped = false;
    if (const std::shared_ptr<MainThread> target = thread.lock())
        target->StartTimer(shared_from_this());
}

void FrameTimerTask::Run(int64_t currentTimeMillis) {
    if (Expired(currentTimeMillis) && !stopped.exchange(true))
        action();
}

Action MainThreadExecutor::PostDelayed(int64_t delayMs, Action action) {
    const auto timer = std::make_shared<FrameTimerTask>(std::move(action), delayMs, timeFunctions, thread);
    timer->Start();
    return [timer = std::weak_ptr(timer)] {
        if (const std::shared_ptr<FrameTimerTask> running = timer.lock())
            running->Stop();
    };
}

}
