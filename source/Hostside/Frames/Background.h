#pragma once

#include "Hostside/Frames/SteppedTime.h"

#include <functional>
#include <future>
#include <memory>

namespace Hostside {

// What other threads are at. ResetProcessState() waits for it, but may have ended other objects before: what they hold
// is not for the work to use.
class Background {
public:
    // False where no further thread can begin.
    static bool Begin(std::function<void()> work);
};

// Does it on another thread. Who no longer needs the result lets the future go, and waits for nothing: that of
// std::async would hold up the frame until the work is over. Stepped time goes on as if it took none.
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
