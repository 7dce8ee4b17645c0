#include "GameServices/worker/TimerWorker.h"

#include "Foundation/Describe.h"
#include "GameServices/APIError.h"
#include "GameServices/system/SystemServices.h"

namespace gs::worker {

void TimerWorker::Notify(bool immediate) {
    if (!Idle() || !HasWork())
        return;
    state = STATE_RUNNING;
    if (immediate && system.IsMainThread())
        Pump();
    else
        Schedule(0);
}

void TimerWorker::Resume(int32_t delay) {
    if (!Waiting())
        throw APIError("resume(): timer worker !waiting");
    state = STATE_RUNNING;
    if (HasWork())
        Schedule(delay);
    else
        Quit();
}

void TimerWorker::Restart() {
    if (Waiting())
        Resume(0);
    else
        Notify(false);
}

void TimerWorker::Stop() {
    std::exchange(runTimer, nullptr)();
    state = STATE_STOPPED;
}

void TimerWorker::Schedule(int32_t delay) { runTimer = system.DelayedExecution(delay, {this, &TimerWorker::Pump}); }

void TimerWorker::Pump() {
    runTimer = nullptr;
    if (!HasWork())
        return Quit();
    state = STATE_WAITING;
    delegate->DoWork(*this);
}

void TimerWorker::Quit() {
    state = STATE_IDLE;
    delegate->Idle(*this);
}

void TimerWorker::Describe(TypeDescription<TimerWorker> type) { type.Constructor<system::SystemServices &>(); }
DESCRIBED_TYPE(TimerWorker, "gs.worker.TimerWorker")

}
