/*
 * Runs queued tasks and delayed calls by the board's simulated time. A tick goes once through the
 * entries that were queued at its start. Those that aren't due or aren't finished go back to the
 * end, which keeps their relative order.
 */
#include "SecondEngine/Core/Scheduler.h"

namespace PuzzleGame {

void Scheduler::Initialize() {
    ++generation;
    tasks.Clear();
    elapsedTime = {};
}

void Scheduler::Tick(const PuzzleGame::Tick &tick) {
    elapsedTime = tick.ElapsedTime();
    if (tasks.IsEmpty())
        return;
    isProcessingTask = true;
    // The destructor clears the flag even if a task throws, so that IsBusy doesn't stay true
    // because of it.
    const struct Ending {
        bool &flag;
        ~Ending() { flag = false; }
    } ending{isProcessingTask};
    const uint32_t load = generation;
    // The count is taken before the loop, so entries pushed during this tick wait for the next
    // one.
    for (size_t count = tasks.Count(); count > 0 && load == generation; --count) {
        Entry entry = tasks.Pop();
        if (entry.startTime <= elapsedTime)
            Step(std::move(entry));
        else
            tasks.Push(std::move(entry));
    }
}

void Scheduler::Step(Entry entry) {
    if (!entry.task)
        return entry.action();
    const uint32_t load = generation;
    // If the step called Initialize, the generation differs, and the old task is dropped instead
    // of joining the new queue.
    if (entry.task.Step(elapsedTime) && load == generation)
        tasks.Push(std::move(entry));
}

void Scheduler::StartImmediate(SteppedTask task) { Step({{}, std::move(task), {}}); }

void Scheduler::Schedule(SteppedTask task, Fix64 delay) { tasks.Push({elapsedTime + delay, std::move(task), {}}); }

void Scheduler::WaitAndInvoke(Fix64 delay, Action action) { tasks.Push({elapsedTime + delay, {}, std::move(action)}); }

}
