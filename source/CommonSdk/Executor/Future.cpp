#include "CommonSdk/Executor/Future.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Logging/LoggerManager.h"

#include <chrono>

namespace Kelvane::CommonSdk {

namespace {

void RunFinalAction(const Action &action) {
    try {
        action();
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        LoggerManager::GetLogger("Kelvane.CommonSdk.Executor.AbstractExecutor.AbstractCommonFuture")
            .Error(error, "Failed executing Finally action for a future: " + MessageOf(error));
    }
}

std::exception_ptr ThrownBy(const IFuture<>::ErrorHandler &handler, const std::exception_ptr &error) {
    try {
        handler(error);
    } catch (...) {
        return std::current_exception();
    }
    return nullptr;
}

}

IFuture<>::~IFuture() {
    // If each link of an uncompleted chain were freed by the destructor of the link before it, a long chain would
    // overflow the stack. So the outermost destructor frees them all.
    thread_local std::vector<FuturePtr<>> *freed = nullptr;
    if (!firstNext && !sibling)
        return;
    std::vector<FuturePtr<>> links;
    const bool isOutermost = !freed;
    if (isOutermost)
        freed = &links;
    freed->push_back(std::move(firstNext));
    freed->push_back(std::move(sibling));
    if (!isOutermost)
        return;
    while (!links.empty()) {
        const FuturePtr<> link = std::move(links.back());
        links.pop_back();
    }
    freed = nullptr;
}

void IFuture<>::Get(int timeout) const {
    if (timeout < -1)
        throw OutOfRangeError("A time-out is -1 or more milliseconds");
    std::unique_lock lock(mutex);
    // The thread that completes the future doesn't wait here: a handler that calls Get would wait for its own end.
    const auto canAnswer = [this] { return isReleased || completingThread == std::this_thread::get_id(); };
    if (!canAnswer()) {
        if (!latch)
            latch = std::make_unique<std::condition_variable_any>();
        if (timeout < 0)
            latch->wait(lock, canAnswer);
        else if (!latch->wait_for(lock, std::chrono::milliseconds(timeout), canAnswer))
            throw TimeoutError("The future was not done in time");
    }
    if (exception)
        std::rethrow_exception(exception);
}

std::exception_ptr IFuture<>::Exception() const {
    if (state.load(std::memory_order_acquire) != State::Failed)
        return nullptr;
    std::lock_guard lock(mutex);
    return exception;
}

void IFuture<>::Cancel() {
    if (std::unique_lock lock = LockPending())
        Complete(std::move(lock), std::make_exception_ptr(FutureCancelledException()));
}

FuturePtr<> IFuture<>::Catch(ErrorHandler handler) {
    auto passedOn = std::make_shared<IFuture<>>(Plan{.executor = plan.executor});
    Observe(handler, passedOn);
    return passedOn;
}

void IFuture<>::Finally(Action action) {
    if (std::unique_lock lock = LockPending())
        MakeHandlers().finalActions.push_back(std::move(action));
    else
        RunFinalAction(action);
}

bool IFuture<>::CallWhenOver(const Action &callback) {
    Finally([callback, caller = std::this_thread::get_id(), executor = plan.executor] {
        if (std::this_thread::get_id() == caller)
            callback();
        else if (const std::shared_ptr<IExecutor> running = executor.lock())
            running->Post(callback);
    });
    return true;
}

void IFuture<>::Add(const FuturePtr<> &continuation) {
    if (std::unique_lock lock = LockPending()) {
        Append(continuation);
        return;
    }
    // A failure is only passed on, which doesn't need the executor.
    if (!HasSucceeded())
        continuation->plan.isAsync = false;
    if (continuation->Start(shared_from_this()))
        continuation->HandOn();
}

void IFuture<>::Observe(const ErrorHandler &handler, const FuturePtr<> &passedOn) {
    if (std::unique_lock lock = LockPending()) {
        MakeHandlers().catchers.push_back(handler);
        Append(passedOn);
        return;
    }
    if (const std::exception_ptr error = Exception()) {
        if (const std::exception_ptr thrown = ThrownBy(handler, error)) {
            if (plan.isSettable)
                ReplaceException(thrown);
            passedOn->Complete(passedOn->LockPending(), thrown);
            return;
        }
    }
    Add(passedOn);
}

IFuture<>::Handlers &IFuture<>::MakeHandlers() {
    if (!handlers)
        handlers = std::make_unique<Handlers>();
    return *handlers;
}

void IFuture<>::Append(FuturePtr<> continuation) {
    FuturePtr<> &end = firstNext ? lastNext->sibling : firstNext;
    lastNext = continuation.get();
    end = std::move(continuation);
}

FuturePtr<> IFuture<>::TakeNext() {
    FuturePtr<> next = std::move(firstNext);
    if (next)
        firstNext = std::move(next->sibling);
    return next;
}

bool IFuture<>::Start(const FuturePtr<> &source) {
    if (!plan.isAsync)
        return Run(source);
    const std::shared_ptr<IExecutor> executor = plan.executor.lock();
    if (!executor)
        return Settle(LockPending(), std::make_exception_ptr(InvalidOperationError("The future's executor has ended")));
    executor->Post([self = shared_from_this(), source] { self->RunAndHandOn(source); });
    return false;
}

void IFuture<>::RunAndHandOn(const FuturePtr<> &source) {
    if (Run(source))
        HandOn();
}

bool IFuture<>::Run(const FuturePtr<> &source) {
    bool isFirst = false;
    {
        std::lock_guard lock(mutex);
        if (IsDone() && !plan.ignoresCancel)
            return false;
        isFirst = std::exchange(plan.hasWork, false);
    }
    const After outcome = source && !source->HasSucceeded() ? After::Failure : After::Success;
    try {
        FuturePtr<> followed = source;
        if (isFirst && (plan.after == outcome || plan.after == After::Both))
            followed = DoWork(source);
        else if (isFirst)
            DropWork();
        return followed ? Follow(followed) : Settle(LockPending(), nullptr);
    } catch (...) {
        return Settle(LockPending(), std::current_exception());
    }
}

bool IFuture<>::Follow(const FuturePtr<> &other) {
    plan.isAsync = false;
    if (std::unique_lock lock = other->LockPending()) {
        other->Append(shared_from_this());
        return false;
    }
    std::exception_ptr error = other->Exception();
    std::unique_lock lock = LockPending();
    if (lock && !error)
        CopyValue(*other);
    return Settle(std::move(lock), std::move(error));
}

IFuture<>::Lock IFuture<>::LockPending() {
    Lock lock(mutex);
    if (IsDone())
        lock.unlock();
    return lock;
}

bool IFuture<>::Settle(Lock lock, std::exception_ptr error) {
    if (!lock)
        return false;
    const bool isUnused = !plan.ignoresCancel && std::exchange(plan.hasWork, false);
    exception = std::move(error);
    completingThread = std::this_thread::get_id();
    state.store(exception ? State::Failed : State::Succeeded, std::memory_order_release);
    lock.unlock();
    if (plan.isSettable)
        Release();
    // Drops the work outside the lock, since what the work holds may use this future while it is being freed.
    if (isUnused)
        DropWork();
    return true;
}

void IFuture<>::Complete(Lock lock, std::exception_ptr error) {
    if (Settle(std::move(lock), std::move(error)))
        HandOn();
}

void IFuture<>::HandOn() {
    // Completes all continuations in a loop, as recursion would limit the length of chains. Meanwhile, a continuation's
    // `sibling` leads back to its source.
    FuturePtr<> source = shared_from_this();
    source->CallCatchers();
    while (true) {
        FuturePtr<> next = source->TakeNext();
        if (!next) {
            source->Finish();
            if (source.get() == this)
                return;
            source = std::exchange(source->sibling, nullptr);
        } else if (next->Start(source)) {
            next->CallCatchers();
            next->sibling = std::move(source);
            source = std::move(next);
        }
    }
}

void IFuture<>::CallCatchers() {
    if (!handlers)
        return;
    const std::vector<ErrorHandler> catchers = std::move(handlers->catchers);
    if (HasSucceeded())
        return;
    for (const ErrorHandler &catcher : catchers) {
        if (std::exception_ptr thrown = ThrownBy(catcher, Exception()))
            ReplaceException(std::move(thrown));
    }
}

void IFuture<>::Finish() {
    if (const std::unique_ptr<Handlers> ended = std::move(handlers)) {
        for (const Action &action : ended->finalActions)
            RunFinalAction(action);
    }
    if (!plan.isSettable)
        Release();
}

void IFuture<>::Release() {
    std::lock_guard lock(mutex);
    isReleased = true;
    if (latch)
        latch->notify_all();
}

void IFuture<>::ReplaceException(std::exception_ptr error) {
    std::lock_guard lock(mutex);
    exception.swap(error);
}

}
