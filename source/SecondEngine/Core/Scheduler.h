#pragma once

#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Core/Tick.h"

#include "Foundation/Signal.h"

namespace PuzzleGame {

// Runs the tasks of a board that take several ticks, and delayed calls. Every task that is due does one step in each
// tick, in the order in which they were put into the queue.
class Scheduler {
public:
    using Action = Foundation::Action;

    // Drops all tasks and begins at time 0.
    void Initialize();
    void Tick(const PuzzleGame::Tick &tick);
    // Whether there is any task, even one that is not due yet.
    bool IsBusy() const { return isProcessingTask || !tasks.IsEmpty(); }

    // The task's first step runs before this returns.
    void StartImmediate(SteppedTask task);
    // The task's first step runs in the first tick after the delay; without a delay in the next tick.
    void Schedule(SteppedTask task, Fix64 delay);
    void WaitAndInvoke(Fix64 delay, Action action);

    // The time of the current tick, or of the last one.
    Fix64 ElapsedTime() const { return elapsedTime; }

private:
    // Either the task or the action is set.
    struct Entry {
        Fix64 startTime;
        SteppedTask task;
        Action action;
    };

    void Step(Entry entry);

    Queue<Entry> tasks;
    Fix64 elapsedTime;
    bool isProcessingTask = false;
    // Counts the loads of the board, so that a task that starts a load doesn't go on after it.
    uint32_t generation = 0;
};

}
