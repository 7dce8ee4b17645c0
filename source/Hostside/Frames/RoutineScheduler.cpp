/*
 * Keeps each run alive by counting its handles, and carries it from one wait to the next. A
 * co_await stores its wait in the run; Go resumes the coroutine, moves on to a newly awaited
 * routine or back to the caller, and lets Suspend file it by the kind of its wait. BeginFrame has
 * to come before ResumeDue, as it sets the times and the wait number that decide what is due.
 * Waits that end through a callback come back by OnWaitOver and the ready list.
 */
#include "Hostside/Frames/RoutineScheduler.h"

#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

#include <algorithm>

namespace Hostside {

// --- Routine handles ---

Routine::Routine(RoutineRun *run) noexcept : run(run) {
    if (run)
        ++run->holders;
}

Routine::Routine(const Routine &other) noexcept : Routine(other.run) {}

Routine::~Routine() {
    if (run && --run->holders == 0)
        std::unique_ptr<RoutineRun>(run).reset();
}

bool Routine::IsOver() const { return !run || run->IsOver(); }

void Routine::Stop() const {
    if (IsOver())
        return;
    RoutineRun *innermost = run;
    // The mark goes on every level down to the innermost callee. If that one is running, Go later
    // finds each level finished and ends them one after the other.
    innermost->isStopping = true;
    while (RoutineRun *callee = innermost->Callee()) {
        innermost = callee;
        innermost->isStopping = true;
    }
    // A running routine can't be ended here. The scheduler ends it as soon as it waits.
    if (innermost->state == RoutineRun::State::Running)
        return;

    // Ends callees before their callers, since a callee may use what its caller holds. Skips those that are over by
    // then, since ending a routine may stop others.
    const Routine stopped = *this;
    for (Routine current(innermost);;) {
        const Routine caller(current.run->caller);
        if (!current.IsOver())
            current.run->End();
        if (current == stopped) {
            // The caller of the stopped routine wasn't stopped itself, so it goes on at the next
            // ResumeReady.
            if (!caller.IsOver())
                FrameLoop::Current().Routines().MarkReady(*caller.run);
            return;
        }
        current = caller;
    }
}

bool Routine::Step() const {
    if (IsOver())
        return false;
    if (run->hasStarted || run->state == RoutineRun::State::Running)
        throw InvalidOperationError("This routine is stepped by others");
    const Routine stepped = *this;
    RoutineRun &running = *stepped.run;
    running.Resume();
    if (!running.HasFinished())
        return true;
    // The error is taken out and the run ended before the throw, so whatever waits for this
    // routine is called back even when it fails.
    const std::exception_ptr error = std::exchange(running.error, nullptr);
    running.End();
    if (error)
        std::rethrow_exception(error);
    return false;
}

const Wait &Routine::Waiting() const { return Require(run, "routine").wait; }

// --- Functions that the compiler calls ---

Routine Routine::promise_type::get_return_object() {
    // The run starts with no holders and belongs to its handles: the one returned here makes the
    // count 1, and the last one to go deletes it.
    run = std::make_unique<RoutineRun>(std::coroutine_handle<promise_type>::from_promise(*this), object).release();
    return Routine(run);
}

void Routine::promise_type::unhandled_exception() const noexcept { run->error = std::current_exception(); }

Detail::Awaiter<Routine> Routine::promise_type::await_transform(const Routine &routine) const {
    return {*run, routine ? Wait{WaitKind::Routine, 0, routine.run} : NextFrame(), routine};
}

bool Detail::BeginWait(RoutineRun &run, const Wait &wait) {
    run.wait = wait;
    // True lets the coroutine go on without suspending. A stopping routine always suspends, so
    // that it can be ended there.
    return !run.isStopping && wait.waitable && wait.waitable->IsOver();
}

void Detail::EndWait(RoutineRun &run) {
    // Throws at the co_await what a callee or a condition left behind. It is cleared first, or Go
    // would take an error that the routine has caught for its own failure.
    if (run.error)
        std::rethrow_exception(std::exchange(run.error, nullptr));
}

// --- Running a routine ---

RoutineRun::~RoutineRun() {
    if (frame)
        frame.destroy();
}

bool RoutineRun::CallWhenOver(const Action &callback) {
    whenOver.push_back(callback);
    return true;
}

RoutineRun *RoutineRun::Callee() const {
    if (state != State::Waiting || wait.kind != WaitKind::Routine)
        return nullptr;
    const auto callee = static_cast<RoutineRun *>(wait.waitable);
    // Only a routine that was begun by this await has this run as its caller. One that was already
    // started is merely waited for, so stopping this run leaves it alone.
    return callee->caller == this && !callee->IsOver() ? callee : nullptr;
}

RoutineRun *RoutineRun::NewCallee() const {
    const auto awaited = wait.kind == WaitKind::Routine ? static_cast<RoutineRun *>(wait.waitable) : nullptr;
    return awaited && !awaited->hasStarted ? awaited : nullptr;
}

void RoutineRun::LinkTo(RoutineOwner &newOwner) {
    // The owner's list counts as a holder, so a started routine lives on when nobody keeps a
    // handle.
    ++holders;
    owner = &newOwner;
    older = std::exchange(newOwner.newest, this);
    if (older)
        older->newer = this;
}

void RoutineRun::Unlink() {
    if (!owner)
        return;
    (newer ? newer->older : owner->newest) = older;
    if (older)
        older->newer = newer;
    owner = nullptr;
    newer = older = nullptr;
    // Nothing is deleted here even if the count drops to 0, so the caller needs a handle of its
    // own.
    --holders;
}

void RoutineRun::Resume() {
    state = State::Running;
    isReady = false;
    frame.resume();
    state = State::Waiting;
}

void RoutineRun::End() {
    // The order matters: once the state is Over, a Stop from a destructor or callback returns at
    // once, and the callbacks find IsOver true.
    state = State::Over;
    Unlink();
    EndLife();
    std::exchange(frame, nullptr).destroy();
    for (const Action &callback : std::exchange(whenOver, {}))
        Guarded(callback);
}

void RoutineRun::OnWaitOver() {
    // A callback may arrive late, when the routine already waits for something else, so the
    // current wait is what gets checked.
    if (state == State::Waiting && wait.waitable && wait.waitable->IsOver())
        FrameLoop::Current().Routines().MarkReady(*this);
}

// --- Owners of routines ---

const Routine &RoutineOwner::StartRoutine(const Routine &routine) {
    if (routine.IsOver() || routine.run->hasStarted)
        return routine;
    if (!CanStartRoutines()) {
        routine.Stop();
        return routine;
    }
    // Both steps come before Start, since the first step runs at once and may itself stop the
    // owner's routines.
    routine.run->hasStarted = true;
    routine.run->LinkTo(*this);
    FrameLoop::Current().Routines().Start(routine);
    return routine;
}

void RoutineOwner::StopAllRoutines() {
    while (newest) {
        const Routine routine(newest);
        // Unlinked first, because Stop doesn't end a running routine: it would stay the newest and
        // this loop would never finish.
        routine.run->Unlink();
        routine.Stop();
    }
}

// --- Scheduling ---

void RoutineScheduler::MarkReady(RoutineRun &run) {
    if (!std::exchange(run.isReady, true))
        ready.push_back(Routine(&run));
}

void RoutineScheduler::BeginFrame(TimeSpan gameTime, TimeSpan realTime) {
    gameTimers.now = gameTime;
    realTimers.now = realTime;
    lastWaitBeforeFrame = lastWait;
}

// Merges due timers with the polled routines by wait number: timers 3 and 9 and polled entries 5
// and 10 run as 3, 5, 9, 10.
void RoutineScheduler::ResumeDue() {
    TakeDue(gameTimers);
    TakeDue(realTimers);
    SortByWait(due);
    auto timer = due.begin();
    // Routines that begin to wait meanwhile come after the first `count` entries, and are left for the next frame.
    const size_t count = polled.size();
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
        for (; timer != due.end() && timer->run->waitNumber < polled[i].waitNumber; ++timer)
            ContinueIfWaiting(*timer);
        // Moved out before it runs, since the routine may add to the polled list and so move its
        // memory.
        Polled entry = std::move(polled[i]);
        if (entry.routine.IsOver())
            continue;
        // The condition isn't checked if the object was destroyed, since it may use the object.
        if (entry.routine.run->HasLostItsObject() || IsDue(entry))
            Go(std::move(entry.routine));
        else
            polled[kept++] = std::move(entry);
    }
    for (; timer != due.end(); ++timer)
        ContinueIfWaiting(*timer);
    due.clear();
    // With 4 entries of which 2 still wait, this removes indices 2 and 3; those added meanwhile
    // close up behind the kept ones.
    polled.erase(polled.begin() + ptrdiff_t(kept), polled.begin() + ptrdiff_t(count));
}

void RoutineScheduler::ResumeReady() {
    while (!ready.empty()) {
        SortByWait(ready);
        ResumeAll(ready);
    }
}

void RoutineScheduler::ResumeAll(std::vector<Routine> &waiting) {
    // After the swap, a routine that begins the same wait again lands in the emptied list and
    // isn't resumed twice in this pass.
    resumed.swap(waiting);
    for (const Routine &routine : resumed)
        ContinueIfWaiting(routine);
    resumed.clear();
}

void RoutineScheduler::ContinueIfWaiting(const Routine &routine) {
    if (!routine.IsOver())
        Go(routine);
}

// Runs the routine, its callees and its callers until one of them has to wait. This is a loop, as recursion could
// overflow the stack.
void RoutineScheduler::Go(Routine routine) {
    while (!routine.IsOver()) {
        RoutineRun &run = *routine.run;
        run.isStopping |= run.HasLostItsObject();
        if (!run.isStopping)
            run.Resume();
        if (run.HasFinished()) {
            Routine caller(run.caller);
            if (std::exception_ptr error = std::exchange(run.error, nullptr)) {
                // The caller is resumed next, and EndWait throws the error at its co_await.
                if (caller)
                    caller.run->error = error;
                else
                    Console::Exception(error);
            }
            run.End();
            routine = std::move(caller);
        } else if (RoutineRun *callee = run.NewCallee()) {
            callee->hasStarted = true;
            callee->caller = &run;
            routine = Routine(callee);
        } else {
            Suspend(routine);
            return;
        }
    }
}

void RoutineScheduler::Suspend(const Routine &routine) {
    RoutineRun &run = *routine.run;
    run.waitNumber = ++lastWait;
    switch (run.wait.kind) {
    case WaitKind::NextFrame:
        polled.push_back({routine, run.waitNumber, nullptr});
        break;
    case WaitKind::Seconds:
        AddTimer(gameTimers, routine);
        break;
    case WaitKind::RealSeconds:
        AddTimer(realTimers, routine);
        break;
    case WaitKind::FixedStep:
        afterFixedStep.push_back(routine);
        break;
    case WaitKind::EndOfFrame:
        atEndOfFrame.push_back(routine);
        break;
    case WaitKind::Waitable:
    case WaitKind::Routine:
        // If the callback is accepted, the routine costs nothing per frame; otherwise its
        // condition is polled.
        if (!run.wait.waitable->CallWhenOver(Delegate(&run, &RoutineRun::OnWaitOver)))
            polled.push_back({routine, run.waitNumber, run.wait.waitable});
        break;
    }
}

void RoutineScheduler::AddTimer(Timers &timers, const Routine &routine) {
    constexpr float longest = 1e9f;
    // Negative and NaN lengths become 0, as std::max keeps its first argument when the comparison
    // fails.
    const float seconds = std::min(std::max(0.0f, routine.run->wait.seconds), longest);
    timers.heap.push_back({timers.now + TimeSpan::FromSeconds(seconds), routine.run->waitNumber, routine});
    std::ranges::push_heap(timers.heap, std::greater());
}

void RoutineScheduler::TakeDue(Timers &timers) {
    std::vector<Timer> &heap = timers.heap;
    // A wait of 0 seconds that began in this frame has its deadline now, but its number holds it
    // back until the next. It can't block older timers, since these have an earlier deadline or,
    // at a tie, a lower number.
    while (!heap.empty() && heap.front().deadline <= timers.now && heap.front().waitNumber <= lastWaitBeforeFrame) {
        std::ranges::pop_heap(heap, std::greater());
        due.push_back(std::move(heap.back().routine));
        heap.pop_back();
    }
}

bool RoutineScheduler::IsDue(const Polled &entry) const {
    if (!entry.condition)
        return entry.waitNumber <= lastWaitBeforeFrame;
    try {
        return entry.condition->IsOver();
    } catch (...) {
        // What the condition throws ends the wait, and is thrown again where the routine waits.
        entry.routine.run->error = std::current_exception();
        return true;
    }
}

void RoutineScheduler::SortByWait(std::vector<Routine> &routines) {
    std::ranges::sort(routines, {}, [](const Routine &routine) { return routine.run->waitNumber; });
}

}
