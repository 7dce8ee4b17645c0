#pragma once

#include "Hostside/Frames/SteppedTime.h"

#include <functional>
#include <future>
#include <memory>

namespace Hostside {

// Work on other threads. ResetProcessState() waits for it, but may destroy other process-wide objects first, so the
// work must not use their content.
class Background {
public:
    // Returns false if no further thread can begin.
    static bool Begin(std::function<void()> work);
};

// Does the work on another thread. Unlike a future of std::async, the returned one can be dropped without waiting for
// the work. In stepped time the work is done when its result is asked for, as if it took no time.
template <typename Work, typename Result = std::invoke_result_t<Work &>>
std::future<Result> InBackground(Work work) {
    auto task = std::make_shared<std::packaged_task<Result()>>(std::move(work));
    std::future<Result> result = task->get_future();
    if (!SteppedTime::IsOn() && Background::Begin([task]() mutable { (*std::exchange(task, nullptr))(); }))
        return result;
    return std::async(std::launch::deferred, [task, result = std::move(result)]() mutable {
        (*task)();
        return result.get();
    });
}

}

using namespace Hostside;
