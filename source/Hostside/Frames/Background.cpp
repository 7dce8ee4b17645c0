/*
 * Runs each piece of work on a thread of its own and keeps its future, so that destroying the
 * process-wide list waits for whatever is still running.
 */
#include "Hostside/Frames/Background.h"

#include "Foundation/ProcessState.h"

#include <mutex>
#include <system_error>
#include <vector>

namespace Hostside {

namespace {

class Works {
public:
    // The taken futures are destroyed after TakeAll has released the mutex. Each waits for its
    // thread, which may itself need the mutex to call Begin.
    ~Works() {
        // Repeated, since work may begin other work.
        while (!TakeAll().empty()) {
        }
    }

    bool Begin(std::function<void()> work) {
        const std::lock_guard lock(mutex);
        // Only finished futures are dropped here, since dropping that of a running thread would
        // block until it ends.
        std::erase_if(running, [](const std::future<void> &each) {
            return each.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        try {
            running.push_back(std::async(std::launch::async, std::move(work)));
            return true;
        } catch (const std::system_error &) {
            return false;
        }
    }

private:
    std::vector<std::future<void>> TakeAll() {
        const std::lock_guard lock(mutex);
        return std::exchange(running, {});
    }

    std::mutex mutex;
    std::vector<std::future<void>> running;
};

constinit ProcessWide<Works> works;

}

bool Background::Begin(std::function<void()> work) { return works.Get().Begin(std::move(work)); }

}
