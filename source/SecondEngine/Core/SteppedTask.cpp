/*
 * Advances a coroutine by single steps and reuses the memory of ended ones. A step first checks
 * that the owner still lives, then serves an awaited task, then a wait, and resumes the coroutine
 * only if none of these applies.
 */
#include "SecondEngine/Core/SteppedTask.h"

#include <array>
#include <new>

namespace PuzzleGame {

namespace {

// The memory of ended tasks, in a list for each size. New tasks use it again.
struct FreeFrame {
    FreeFrame *next;
};
constexpr size_t frameStep = 64;
constinit std::array<FreeFrame *, 64> freeFrames{};

}

void *SteppedTask::promise_type::operator new(size_t size) {
    // Rounds up to steps of 64 bytes, so 100 bytes make 2 steps and use list 2. operator delete
    // must round in the same way, or a frame would land in the list of another size.
    const size_t steps = (size + frameStep - 1) / frameStep;
    if (steps < freeFrames.size() && freeFrames[steps])
        return std::exchange(freeFrames[steps], freeFrames[steps]->next);
    return ::operator new(steps * frameStep);
}

void SteppedTask::promise_type::operator delete(void *memory, size_t size) {
    const size_t steps = (size + frameStep - 1) / frameStep;
    if (steps < freeFrames.size())
        freeFrames[steps] = new (memory) FreeFrame{freeFrames[steps]};
    else
        ::operator delete(memory);
}

bool SteppedTask::Step(Fix64 elapsedTime) {
    promise_type &promise = frame.promise();
    if (promise.hasOwner && !promise.owner.IsAlive())
        return false;
    if (promise.awaited) {
        if (!promise.awaited.Step(elapsedTime))
            promise.awaited = {};
        // True even if the awaited task has just ended, so this coroutine resumes in the next step
        // at the earliest.
        return true;
    }
    if (promise.isWaiting) {
        promise.isWaiting = elapsedTime < promise.endTime;
        return true;
    }
    // This must be set before resuming, because await_transform adds a wait's seconds to it.
    promise.elapsedTime = elapsedTime;
    frame.resume();
    if (promise.error)
        std::rethrow_exception(promise.error);
    return !frame.done();
}

}
