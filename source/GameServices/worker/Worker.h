#pragma once

#include "Foundation/Signal.h"

namespace gs::worker {

class Worker;

using WorkerDelegateEvent = Delegate<void(Worker &worker, std::string_view name)>;

// Has work that a worker pumps.
class WorkerDelegate {
public:
    virtual ~WorkerDelegate() = default;

    virtual bool HasWork(Worker &worker) = 0;
    // One step. When it is done, now or later, the delegate resumes the worker.
    virtual void DoWork(Worker &worker) = 0;
    virtual void Idle(Worker &worker) = 0;

    // For workers that a delegate must wake by itself.
    Signal<WorkerDelegate, Worker &, std::string_view> Dispatch;
};

// Pumps the work of one delegate in steps on the main thread. Every service that asks for one gets its own.
class Worker {
public:
    virtual ~Worker() = default;

    virtual WorkerDelegate *Delegate() const = 0;
    virtual void SetDelegate(WorkerDelegate *delegate) = 0;

    virtual bool Idle() const = 0;
    // Also while it waits for a step to end.
    virtual bool Running() const = 0;
    virtual bool Waiting() const = 0;
    virtual bool Stopped() const = 0;

    // There may be new work. Immediately means within this call, where that is possible.
    virtual void Notify(bool immediate) = 0;
    // The step is done; the next one follows after so many milliseconds.
    virtual void Resume(int32_t delay) = 0;
    // After an interruption.
    virtual void Restart() = 0;
    // For good.
    virtual void Stop() = 0;
};

}
