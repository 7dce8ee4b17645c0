#pragma once

#include "Foundation/Signal.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

namespace gs::util {

// A thread that runs actions when their time has come, those of the same time in order. It begins with the first one.
class TimerThread {
public:
    ~TimerThread() { Stop(); }

    // From any thread.
    void Post(Action action, std::chrono::milliseconds delay = {});
    // For good. What is due is still done, and waited for; the rest is dropped.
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
