#pragma once

#include "Foundation/Time.h"
#include "Hostside/Frames/Routine.h"

#include <vector>

namespace Hostside {

// One run of a routine. All handles of the routine share this object, and other routines can wait for it.
class RoutineRun final : public Target, public IWaitable {
public:
    enum class State : uint8_t { Waiting, Running, Over };

    // The routine ends when `object` is destroyed. Null means that the routine depends on no object.
    RoutineRun(std::coroutine_handle<> frame, const Target *object)
        : frame(frame), hasObject(object), object(object ? LifeMark(*object) : LifeMark()) {}
    ~RoutineRun() override;

    bool IsOver() const override { return state == State::Over; }
    bool CallWhenOver(const Action &callback) override;

    bool HasFinished() const { return isStopping || frame.done(); }
    bool HasLostItsObject() const { return hasObject && !object.IsAlive(); }
    // The routine that this one has started by awaiting it, and still waits for; otherwise null.
    RoutineRun *Callee() const;
    // The routine that this one awaits, if it has not been started yet; otherwise null.
    RoutineRun *NewCallee() const;
    void LinkTo(RoutineOwner &newOwner);
    void Unlink();
    // Runs the routine up to its next wait or its end.
    void Resume();
    // Frees what the routine holds, and calls the callbacks of everything that waits for it. The caller must hold a
    // handle, which keeps this object alive meanwhile.
    void End();
    void OnWaitOver();

    int holders = 0;
    State state = State::Waiting;
    bool hasStarted = false;
    bool isStopping = false;
    bool isReady = false;
    // The number of the last wait. It rises with every wait of any routine, so it gives the order in which the waits
    // began.
    uint64_t waitNumber = 0;
    Wait wait;
    std::coroutine_handle<> frame;
    RoutineRun *caller = nullptr;
    std::exception_ptr error;

private:
    const bool hasObject;
    const LifeMark object;
    RoutineOwner *owner = nullptr;
    RoutineRun *newer = nullptr;
    RoutineRun *older = nullptr;
    std::vector<Action> whenOver;
};

// Holds the waiting routines by what they wait for. The frame loop calls one function in each phase. Only routines that
// wait for a frame or a condition cost anything while they wait.
class RoutineScheduler {
public:
    void Start(const Routine &routine) { Go(routine); }
    void MarkReady(RoutineRun &run);

    // Sets the time of the new frame. Routines that began to wait before this call are due in that frame.
    void BeginFrame(TimeSpan gameTime, TimeSpan realTime);
    void ResumeAfterFixedStep() { ResumeAll(afterFixedStep); }
    void ResumeDue();
    // Resumes the routines that were marked as ready since the last call, and goes on until none is left.
    void ResumeReady();
    void ResumeAtEndOfFrame() { ResumeAll(atEndOfFrame); }

private:
    // A routine with a condition that is checked in every frame. Without a condition it is due in the next frame.
    struct Polled {
        Routine routine;
        uint64_t waitNumber;
        const IWaitable *condition;
    };
    struct Timer {
        TimeSpan deadline;
        uint64_t waitNumber;
        Routine routine;

        bool operator>(const Timer &other) const {
            return deadline != other.deadline ? deadline > other.deadline : waitNumber > other.waitNumber;
        }
    };
    struct Timers {
        TimeSpan now;
        std::vector<Timer> heap;
    };

    void Go(Routine routine);
    void ContinueIfWaiting(const Routine &routine);
    void Suspend(const Routine &routine);
    void AddTimer(Timers &timers, const Routine &routine);
    void TakeDue(Timers &timers);
    bool IsDue(const Polled &entry) const;
    void ResumeAll(std::vector<Routine> &waiting);
    static void SortByWait(std::vector<Routine> &routines);

    uint64_t lastWait = 0;
    uint64_t lastWaitBeforeFrame = 0;
    std::vector<Polled> polled;
    Timers gameTimers;
    Timers realTimers;
    std::vector<Routine> afterFixedStep;
    std::vector<Routine> atEndOfFrame;
    std::vector<Routine> ready;
    // These lists are empty between uses, and only kept to reuse their memory.
    std::vector<Routine> due;
    std::vector<Routine> resumed;
};

}

using namespace Hostside;
