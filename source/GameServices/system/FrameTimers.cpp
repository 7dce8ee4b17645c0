#include "GameServices/system/FrameTimers.h"

#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

#include <algorithm>

namespace gs::system {

Action FrameTimers::Start(int64_t milliseconds, Action action, bool isMainThread) {
    constexpr int64_t century = 100 * 365 * TimeSpan::TicksPerDay / TimeSpan::TicksPerMillisecond;
    auto timeout = std::make_shared<Timeout>();
    timeout->delay = TimeSpan::FromMilliseconds(std::clamp<int64_t>(milliseconds, 1, century));
    timeout->action = std::move(action);
    const Action cancel = [started = std::weak_ptr(timeout)] {
        if (const std::shared_ptr<Timeout> pending = started.lock())
            pending->canceled = true;
    };

    if (isStopped)
        return cancel;
    if (isMainThread) {
        BeginWait(std::move(timeout));
    } else {
        const std::lock_guard lock(mutex);
        timeoutQueue.push_back(std::move(timeout));
    }
    return cancel;
}

void FrameTimers::BeginWait(std::shared_ptr<Timeout> timeout) {
    const TimeSpan due = FrameLoop::Current().GameTime() + timeout->delay;
    waiting.emplace(due, std::move(timeout));
}

void FrameTimers::RunDue() {
    {
        const std::lock_guard lock(mutex);
        for (std::shared_ptr<Timeout> &timeout : timeoutQueue)
            BeginWait(std::move(timeout));
        timeoutQueue.clear();
    }
    const TimeSpan now = FrameLoop::Current().GameTime();
    while (!waiting.empty() && waiting.begin()->first <= now) {
        const auto due = waiting.extract(waiting.begin());
        if (!due.mapped()->canceled)
            Guarded(due.mapped()->action);
    }
}

void FrameTimers::Stop() {
    isStopped = true;
    waiting.clear();
}

}
