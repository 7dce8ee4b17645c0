#include "GameServices/util/TimerThread.h"

#include "GameServices/util/TimersAfterFork.h"
#include "Hostside/Frames/Console.h"

namespace gs::util {

// The running threads, and how to start each of them again after a fork.
static std::map<TimerThread *, std::function<void()>> running;
static std::mutex runningMutex;

void BeginTimersAfterFork() {
    for (const auto &[timer, begin] : running)
        begin();
}

void TimerThread::Post(Action action, std::chrono::milliseconds delay) {
    const std::lock_guard lock(mutex);
    if (isStopped)
        return;
    actions.emplace(Time::now() + delay, std::move(action));
    if (!thread.joinable()) {
        thread = std::thread(&TimerThread::Run, this);
        const std::lock_guard lockRunning(runningMutex);
        // For a forked copy of the process, which lacks the thread. The copied mutex and condition variable may still
        // wait for that thread, so new ones are made.
        running[this] = [this] {
            new (&mutex) std::mutex;
            new (&changed) std::condition_variable;
            new (&thread) std::thread(&TimerThread::Run, this);
        };
    }
    changed.notify_one();
}

void TimerThread::Stop() {
    {
        const std::lock_guard lockRunning(runningMutex);
        running.erase(this);
    }
    std::unique_lock lock(mutex);
    isStopped = true;
    changed.notify_one();
    lock.unlock();
    // Doesn't wait for the thread if one of its own actions has called this.
    if (thread.joinable() && thread.get_id() != std::this_thread::get_id())
        thread.join();
}

void TimerThread::Run() {
    std::unique_lock lock(mutex);
    while (true) {
        if (!actions.empty() && actions.begin()->first <= Time::now()) {
            Action action = std::move(actions.extract(actions.begin()).mapped());
            lock.unlock();
            Guarded(std::exchange(action, nullptr));
            lock.lock();
        } else if (isStopped) {
            return;
        } else if (actions.empty()) {
            changed.wait(lock);
        } else {
            changed.wait_until(lock, Time::time_point(actions.begin()->first));
        }
    }
}

}
