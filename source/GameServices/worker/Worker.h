#pragma once

#include "Foundation/Signal.h"

namespace gs::worker {

class Worker;

using WorkerDelegateEvent = Delegate<void(Worker &worker, std::string_view name)>;

// Defines the work that a Worker does in steps.
class WorkerDelegate {
public:
    virtual ~WorkerDelegate() = default;

    virtual bool HasWork(Worker &worker) = 0;
    // Does one step. When that is done, now or later, the delegate must call Resume.
    virtual void DoWork(Worker &worker) = 0;
    virtual void Idle(Worker &worker) = 0;

    // Unused: delegates wake their worker by its Notify.
    Signal<WorkerDelegate, Worker &, std::string_view> Dispatch;
};

// Runs the work of one delegate in steps on the main thread. Every service that asks for a worker gets its own.
class Worker {
public:
    virtual ~Worker() = default;

    virtual WorkerDelegate *Delegate() const = 0;
    virtual void SetDelegate(WorkerDelegate *delegate) = 0;

    virtual bool Idle() const = 0;
    // Also true while the worker waits for a step to end.
    virtual bool Running() const = 0;
    virtual bool Waiting() const = 0;
    virtual bool Stopped() const = 0;

    // Must be called when there may be new work. With `immediate`, it begins within this call if possible.
    virtual void Notify(bool immediate) = 0;
    // Must be called when a step is done. The next one follows after `delay` milliseconds.
    virtual void Resume(int32_t delay) = 0;
    // Starts again after an interruption.
    virtual void Restart() = 0;
    // Stops for good.
    virtual void Stop() = 0;
};

}
