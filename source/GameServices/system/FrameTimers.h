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
    // Returns what calls it off. The wait of another thread's timer begins with the next frame.
    Action Start(int64_t milliseconds, Action action, bool isMainThread);
    // Once a frame. What an action throws is reported.
    void RunDue();
    // Drops them all, and takes no more.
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
    // By due time; equal ones in the order in which they began.
    std::multimap<TimeSpan, std::shared_ptr<Timeout>> waiting;
};

}
