#pragma once

#include "Foundation/Signal.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

namespace gs::util {

// Runs actions on a thread of its own when they are due; those due at the same time run in the order in which they were
// posted. The thread starts with the first action.
class TimerThread {
public:
    ~TimerThread() { Stop(); }

    // May be called from any thread.
    void Post(Action action, std::chrono::milliseconds delay = {});
    // Stops for good. Waits for the actions that are due, and drops the rest.
    void Stop();

private:
    using Time = std::chrono::steady_clock;

    void Run();

    std::mutex mutex;
    std::condition_variable changed;
    std::multimap<Time::time_point, Action> actions;
    bool isStopped = false;
    std::thread thread;
};

}
