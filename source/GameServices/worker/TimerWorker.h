#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/worker/Worker.h"

namespace gs::system {
class SystemServices;
}

namespace gs::worker {

// Keeps the delegate and the state of a worker.
class AbstractWorker : public di::Service, public Worker {
public:
    enum State : uint32_t { STATE_IDLE, STATE_RUNNING, STATE_WAITING, STATE_STOPPED };

    WorkerDelegate *Delegate() const override { return delegate; }
    void SetDelegate(WorkerDelegate *newDelegate) override { delegate = newDelegate; }
    bool Idle() const override { return state == STATE_IDLE; }
    bool Running() const override { return state == STATE_RUNNING || state == STATE_WAITING; }
    bool Waiting() const override { return state == STATE_WAITING; }
    bool Stopped() const override { return state == STATE_STOPPED; }
    std::string ToString() const { return "s=" + std::to_string(state); }

protected:
    WorkerDelegate *delegate = nullptr;
    State state = STATE_IDLE;
};

// Does the work of its WorkerDelegate in steps, with a timer of the SystemServices between them.
class TimerWorker : public AbstractWorker {
public:
    explicit TimerWorker(system::SystemServices &system) : system(system) {}
    static void Describe(TypeDescription<TimerWorker> type);

    void Notify(bool immediate) override;
    // Throws an APIError if no step is in progress.
    void Resume(int32_t delay) override;
    void Restart() override;
    void Stop() override;

private:
    bool HasWork() { return Require(delegate, "delegate").HasWork(*this); }
    void Schedule(int32_t delay);
    void Pump();
    void Quit();

    system::SystemServices &system;
    // Cancels the scheduled step, despite its name.
    Action runTimer;
};

}
