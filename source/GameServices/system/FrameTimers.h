#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

namespace gs::system {

// One-shot timers in game time, which run on the main thread and never in the frame that started them.
class FrameTimers {
public:
    // Returns a function that cancels the timer. If another thread starts a timer, its wait begins with the next frame.
    Action Start(int64_t milliseconds, Action action, bool isMainThread);
    // Must be called once a frame. Exceptions from actions are reported.
    void RunDue();
    // Drops all timers, and accepts no more.
    void Stop();

private:
    struct Timeout {
        TimeSpan delay;
        Action action;
        std::atomic<bool> canceled = false;
    };

    void BeginWait(std::shared_ptr<Timeout> timeout);

    std::mutex mutex;
    std::vector<std::shared_ptr<Timeout>> timeoutQueue;
    std::atomic<bool> isStopped = false;
    // The keys are the due times. Timers with the same due time are in the order in which they began.
    std::multimap<TimeSpan, std::shared_ptr<Timeout>> waiting;
};

}
