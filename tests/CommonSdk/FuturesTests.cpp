/*
 * Pins down how futures order, pass on and drop their handlers. The fixture offers a settable
 * future, which completes the moment it is given an outcome, and an executed one, whose function
 * runs when the stepped executor is stepped. Many tests loop over both kinds. Handlers append
 * words to a shared journal, so that one string comparison shows which of them ran, in what order
 * and with which error. Later tests cover collectors, fallbacks, folds and racing threads.
 */
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/SteppedExecutor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <latch>

namespace Kelvane::CommonSdk {

namespace {

std::exception_ptr Failure(const std::string &message) { return std::make_exception_ptr(Error(message)); }

// The state and the result of a future, as text.
template <typename T>
std::string Outcome(const FuturePtr<T> &future) {
    if (!future->IsDone())
        return "pending";
    if (const std::exception_ptr error = future->Exception())
        return "failed: " + MessageOf(error);
    if constexpr (std::is_void_v<T>)
        return "done";
    else
        return testing::PrintToString(future->Value());
}

class FuturesTest : public testing::Test {
protected:
    SteppedExecutor executor;
    std::string journal;
    // One future of each kind, both completed by the test.
    SettableFuturePtr<int> settable = executor->CreateSettableFuture<int>();
    // The function reads executedFails when the executor steps, not here, which is why it may
    // refer to a member that is initialised after this one.
    FuturePtr<int> executed = executor->Execute([this] {
        if (executedFails)
            throw Error("E");
        return 7;
    });
    bool executedFails = false;

    auto Note(std::string text) {
        return [this, text] { journal += text + ' '; };
    }
    auto NoteError(std::string text) {
        return [this, text](const std::exception_ptr &error) { journal += text + ':' + MessageOf(error) + ' '; };
    }
    // Settles the settable future at once and the other one during Step. The bar in the journal
    // parts what the first set off from what the second did. executedFails has to be set before
    // Step, for the queued function reads it there.
    void CompleteBoth(bool fails) {
        if (fails)
            settable->SetException(Failure("E"));
        else
            settable->SetValue(7);
        journal += "| ";
        executedFails = fails;
        executor.Step();
    }
};

}

// Finally actions are registered first here and still run last, and the one that throws costs
// neither the next action nor the result. Continuations go depth first: below and firstFinally,
// which hang on first, come before second.
TEST_F(FuturesTest, HandlersComeBeforeContinuationsAndFinalActionsComeLast) {
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        future->Finally([] { throw Error("is logged and skipped"); });
        future->Finally(Note("finally"));
        const FuturePtr<int> first = future->Then([this](int value) {
            journal += "first ";
            return value + 1;
        });
        first->Then(Note("below"));
        first->Finally(Note("firstFinally"));
        future->Then(Note("second"));
        future->Catch(NoteError("a"));
        future->Catch([](const std::exception_ptr &) { throw Error("X"); });
        future->Catch(NoteError("b"))->Catch(NoteError("belowB"));
    }
    testing::internal::CaptureStderr();
    CompleteBoth(false);
    EXPECT_EQ(journal, "first below firstFinally second finally | first below firstFinally second finally ");
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::HasSubstr("Failed executing Finally action for a future: is logged and skipped"));
}

// The Catch handlers run before the failure moves on to the continuation, although the Then was
// registered earlier. The middle handler throws X, which takes the place of E: a still sees E,
// while b and the end handler below the continuation see X.
TEST_F(FuturesTest, AFailureSkipsFunctionsAndMayBeReplacedByAHandler) {
    std::vector<FuturePtr<int>> ends;
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        ends.push_back(future->Then([this](int value) {
            journal += "never ";
            return value;
        }));
        ends.back()->Then(Note("never"))->Catch(NoteError("end"));
        future->Catch(NoteError("a"));
        future->Catch([](const std::exception_ptr &) { throw Error("X"); });
        future->Catch(NoteError("b"))->Finally(Note("finally"));
    }
    CompleteBoth(true);
    EXPECT_EQ(journal, "a:E b:X end:X finally | a:E b:X end:X finally ");
    EXPECT_EQ(Outcome(ends[0]), "failed: X");
    EXPECT_EQ(Outcome(ends[1]), "failed: X");
}

// Neither future needs another Step: the continuation of a completed future runs inside Then, so
// its result can be read in the same expression. 7 gives 14, and a Catch on a success hands the 7
// through without calling the handler.
TEST_F(FuturesTest, WhatIsRegisteredOnADoneFutureRunsAtOnce) {
    CompleteBoth(false);
    journal.clear();
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        EXPECT_EQ(Outcome(future->Then([](int value) { return value * 2; })), "14");
        EXPECT_EQ(Outcome(future->Then([]() -> int { throw Error("E"); })), "failed: E");
        EXPECT_EQ(Outcome(future->Catch(NoteError("never"))), "7");
        future->Finally(Note("finally"));
    }
    EXPECT_EQ(journal, "finally finally ");
}

TEST_F(FuturesTest, AFailedFutureAnswersAtOnceWithoutTheExecutor) {
    CompleteBoth(true);
    journal.clear();
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        for (const bool async : {false, true}) {
            const FuturePtr<> next = future->Then(Note("never"), async);
            EXPECT_EQ(Outcome(next), "failed: E");
            EXPECT_THROW(next->Get(0), Error);
        }
        EXPECT_EQ(Outcome(future->Catch(NoteError("a"))), "failed: E");
        EXPECT_EQ(Outcome(future->Catch([](const std::exception_ptr &) { throw Error("X"); })), "failed: X");
    }
    EXPECT_EQ(journal, "a:E a:E ");
    // The last handler, added after the failure, threw X. A settable future now fails with X, others still with E.
    EXPECT_EQ(Outcome<int>(settable), "failed: X");
    EXPECT_EQ(Outcome(executed), "failed: E");
}

TEST_F(FuturesTest, AContinuationMayAnswerWithAFuture) {
    const SettableFuturePtr<std::string> inner = executor->CreateSettableFuture<std::string>();
    // The continuation's own future is unwrapped: outer holds a string, not a future, and stays
    // pending until inner is set. A null answer could never complete, so it becomes a
    // MissingReferenceError instead.
    const FuturePtr<std::string> outer = settable->Then([inner](int) { return inner; });
    const FuturePtr<> untyped = settable->Then([inner] { return FuturePtr<>(inner); });
    const FuturePtr<int> missing = settable->Then([] { return FuturePtr<int>(); });
    // Cancelling a continuation that answers with a future does not keep its function from
    // running, unlike in ACancelledFutureNeverRunsItsFunction. Its answer is ignored, though, and
    // Get still throws the cancellation.
    const FuturePtr<int> cancelled = settable->Then([this, inner] {
        journal += "runs nevertheless ";
        return inner->Then([] { return 1; });
    });
    cancelled->Cancel();
    settable->SetValue(1);
    EXPECT_EQ(Outcome(outer), "pending");
    EXPECT_THROW(missing->Get(0), MissingReferenceError);
    inner->SetValue("x");
    EXPECT_EQ(Outcome(outer), "\"x\"");
    EXPECT_EQ(Outcome(untyped), "done");
    EXPECT_THROW(cancelled->Get(0), FutureCancelledException);
    EXPECT_EQ(journal, "runs nevertheless ");
    EXPECT_EQ(Outcome(outer->Then([this] { return FailedFuture<int>(*executor, Failure("E")); })), "failed: E");
}

TEST_F(FuturesTest, RecoveringLeavesTheSourceFailed) {
    const SettableFuturePtr<int> later = executor->CreateSettableFuture<int>();
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        const FuturePtr<int> byValue =
            future->Recover([](const std::exception_ptr &error) { return static_cast<int>(MessageOf(error).size()); });
        const FuturePtr<int> byFuture = future->Recover([later](const std::exception_ptr &) { return later; });
        const FuturePtr<int> byError = future->Recover([](const std::exception_ptr &) -> int { throw Error("X"); });
        const FuturePtr<> sibling = future->Then(Note("never"));
        // The first round fails both futures, so the second registers its handlers on an executed
        // future that has already failed. Both ways must give the same results. The message E has
        // one character, hence the 1 from byValue.
        CompleteBoth(true);
        EXPECT_EQ(Outcome(byValue), "1");
        EXPECT_EQ(Outcome(byFuture), "pending");
        EXPECT_EQ(Outcome(byError), "failed: X");
        EXPECT_EQ(Outcome(sibling), "failed: E");
        EXPECT_EQ(Outcome(future), "failed: E");
    }
    later->SetValue(5);
    EXPECT_EQ(Outcome(settable->Recover([later](const std::exception_ptr &) { return later; })), "5");
    EXPECT_EQ(Outcome(later->Recover([](const std::exception_ptr &) { return 0; })), "5");
}

TEST_F(FuturesTest, TheFirstOutcomeCounts) {
    using Step = std::function<void(ISettableFuture<int> &)>;
    const Step value = [](ISettableFuture<int> &future) { future.SetValue(1); };
    const Step error = [](ISettableFuture<int> &future) { future.SetException(Failure("E")); };
    const Step cancel = [](ISettableFuture<int> &future) { future.Cancel(); };
    const struct {
        Step first;
        std::string outcome;
    } cases[] = {{value, "1"}, {error, "failed: E"}, {cancel, "failed: The future was cancelled"}};
    for (const auto &[first, outcome] : cases) {
        const SettableFuturePtr<int> future = executor->CreateSettableFuture<int>();
        first(*future);
        for (const Step &later : {value, error, cancel})
            later(*future);
        EXPECT_EQ(Outcome<int>(future), outcome);
    }
    EXPECT_THROW(settable->SetException(nullptr), ArgumentMissingError);
    EXPECT_EQ(settable->Value(), 0);
}

TEST_F(FuturesTest, SettableFuturesOfAnyTypeCanFailTogether) {
    const SettableFuturePtr<std::string> text = executor->CreateSettableFuture<std::string>();
    const std::vector<std::shared_ptr<ISettableFuture<void>>> all{settable, text};
    text->SetValue("x");
    for (const auto &future : all)
        future->SetException(Failure("E"));
    EXPECT_EQ(Outcome<int>(settable), "failed: E");
    EXPECT_EQ(Outcome<std::string>(text), "\"x\"");
    EXPECT_TRUE(!all[0]->HasValue() && all[1]->HasValue());
}

TEST_F(FuturesTest, ACancelledFutureNeverRunsItsFunction) {
    const FuturePtr<> queued = executor->Execute(Note("never"));
    queued->Catch(NoteError("handler"));
    queued->Cancel();
    const FuturePtr<> continuation = settable->Then(Note("never"));
    continuation->Cancel();
    settable->SetValue(1);
    executor.Step();
    EXPECT_EQ(journal, "handler:The future was cancelled ");
    EXPECT_THROW(continuation->Get(0), FutureCancelledException);
}

TEST_F(FuturesTest, GetWaitsForSoLongAtMost) {
    EXPECT_THROW(settable->Get(0), TimeoutError);
    EXPECT_THROW(settable->Get(20), TimeoutError);
    EXPECT_THROW(settable->Get(-2), OutOfRangeError);
    std::thread completer([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        settable->SetValue(3);
    });
    EXPECT_EQ(settable->Get(), 3);
    completer.join();
}

// A settable future releases waiting threads before its handlers run, any other future after them.
TEST_F(FuturesTest, WaitersAreReleasedFirstOrLast) {
    // Asks from a thread of its own, since Get() returns at once inside a handler and would hide
    // whether others still wait. A timeout of 0 turns the question into a plain yes or no.
    const auto isReleased = [](const FuturePtr<int> &future) {
        bool released = true;
        std::thread([&] {
            try {
                future->Get(0);
            } catch (const TimeoutError &) {
                released = false;
            }
        }).join();
        return released;
    };
    std::vector<bool> released;
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        // The handler gets a raw pointer, because a shared one stored in the future itself would
        // form a cycle. shared_from_this gives a proper reference while the handler runs.
        future->Then([&, future = future.get()] {
            const FuturePtr<int> shared = std::static_pointer_cast<IFuture<int>>(future->shared_from_this());
            released.push_back(isReleased(shared));
            // Inside a handler, Get() returns at once.
            EXPECT_EQ(shared->Get(), 7);
        });
    }
    CompleteBoth(false);
    EXPECT_THAT(released, testing::ElementsAre(true, false));
    EXPECT_TRUE(isReleased(executed));
}

TEST_F(FuturesTest, ChainsMayHaveAnyLength) {
    constexpr int length = 100'000;
    // Even links add 1 and odd links answer with the future before them, so 100,000 links end at
    // 50,000. Completing or destroying them with one nested call per link could exhaust the stack.
    // The odd links hold a weak pointer, since with a strong one a pending future would own itself
    // and the abandoned chain would never expire.
    const auto chain = [](FuturePtr<int> end) {
        for (int i = 0; i < length; ++i) {
            if (i % 2 == 0)
                end = end->Then([](int value) { return value + 1; });
            else
                end = end->Then([end = std::weak_ptr(end)](int) { return end.lock(); });
        }
        return end;
    };
    const FuturePtr<int> end = chain(settable);
    settable->SetValue(0);
    EXPECT_EQ(end->Value(), length / 2);

    // A chain that is never completed is destroyed when nobody holds it any more.
    SettableFuturePtr<int> abandoned = executor->CreateSettableFuture<int>();
    const std::weak_ptr<IFuture<int>> last = chain(abandoned);
    abandoned.reset();
    EXPECT_TRUE(last.expired());
}

TEST_F(FuturesTest, CompletionDropsWhatTheFutureHeld) {
    // The token counts the handlers still alive, as each of them holds a copy. A count of 1 at the
    // end means that completion released them all, including the Catch and Recover handlers that a
    // success never calls.
    const auto token = std::make_shared<int>();
    for (const FuturePtr<int> &future : {FuturePtr<int>(settable), executed}) {
        // Each of these handlers refers to the future that holds it, which would keep both alive for ever.
        future->Then([future, token] {});
        future->Then([future, token] { return future; });
        future->Recover([future, token](const std::exception_ptr &) { return future; });
        future->Catch([future, token](const std::exception_ptr &) {});
        future->Finally([future, token] {});
    }
    EXPECT_GT(token.use_count(), 1);
    CompleteBoth(false);
    EXPECT_EQ(token.use_count(), 1);
}

TEST_F(FuturesTest, ACollectorWaitsForAllAndKeepsWhatSucceeded) {
    EXPECT_TRUE(AllOf(*executor, std::vector<FuturePtr<>>())->Value().exceptions.empty());

    const SettableFuturePtr<int> second = executor->CreateSettableFuture<int>();
    FutureCollector<int> collector(*executor);
    // Results are kept in the order of completion, not of adding: executed gives 7 in Step before
    // settable gets its 1. The failure of second does not end the wait; it is reported together
    // with the values once the last future is done. Build closes the collector, so a later Add
    // throws.
    collector.Add(settable).Add({second, executed});
    const FuturePtr<FutureCollectorValue<int>> all = collector.Build();
    const auto untyped = AllOf(*executor, std::vector<FuturePtr<>>{settable, executed});
    EXPECT_THROW(collector.Add(settable), ArgumentError);
    second->SetException(Failure("E"));
    executor.Step();
    EXPECT_FALSE(all->IsDone() || untyped->IsDone());
    settable->SetValue(1);
    EXPECT_EQ(untyped->Get(0).completed, 2);
    try {
        all->Get(0);
        FAIL();
    } catch (const FutureCollectorException<int> &error) {
        EXPECT_STREQ(error.what(), "One or more futures threw exceptions");
        EXPECT_THAT(error.Value().completed, testing::ElementsAre(7, 1));
        ASSERT_EQ(error.Value().exceptions.size(), 1u);
        EXPECT_EQ(MessageOf(error.Value().exceptions[0]), "E");
    }
}

TEST_F(FuturesTest, FallbacksServeFailedAndMissingFutures) {
    const FuturePtr<int> five = CompletedFuture(*executor, 5);
    const FuturePtr<int> failed = FailedFuture<int>(*executor, Failure("E"));
    const auto fallBack = [&](const FuturePtr<int> &future, auto fallback) {
        return Outcome(ChainCatch(*executor, future, fallback));
    };
    const auto value = [this] { return journal += "called ", 6; };
    const auto future = [this] { return journal += "called ", CompletedFuture(*executor, 6); };
    // The four fallbacks are a value, a future, a function giving a value and one giving a future.
    // No function is called when the future succeeds, hence the empty journal. For a failed or
    // null one the results are 6, 5, 6 and 6, as five is the only fallback holding 5.
    EXPECT_EQ(fallBack(five, 6) + fallBack(five, failed) + fallBack(five, value) + fallBack(five, future), "5555");
    EXPECT_EQ(journal, "");
    for (const FuturePtr<int> &none : {failed, FuturePtr<int>()})
        EXPECT_EQ(fallBack(none, 6) + fallBack(none, five) + fallBack(none, value) + fallBack(none, future), "6566");
    EXPECT_EQ(ChainCatch(*executor, FuturePtr<int>(), five), five);
}

TEST_F(FuturesTest, FoldCombinesInOrderAndPassesFailuresOn) {
    const auto combine = [](int first, int second) { return first * 10 + second; };
    // executed finishes first, with 7, but the arguments keep their places: 2 * 10 + 7 is 27,
    // whereas the order of completion would give 72.
    const FuturePtr<int> folded = Fold<int>(settable, executed, combine);
    const FuturePtr<int> failed = Fold<int>(FailedFuture<int>(*executor, Failure("E")), settable, combine);
    executor.Step();
    EXPECT_EQ(Outcome(folded), "pending");
    settable->SetValue(2);
    EXPECT_EQ(Outcome(folded), "27");
    EXPECT_EQ(Outcome(failed), "failed: E");
}

TEST_F(FuturesTest, OnCompleteRunsOnceWhateverHappens) {
    // OnComplete runs the function and then passes on the outcome of its source, be it 1 or E. An
    // exception from the function replaces that outcome, as X does here.
    const FuturePtr<int> succeeds = OnComplete<int>(settable, Note("a"));
    const FuturePtr<int> throws = OnComplete<int>(settable, [this] {
        journal += "b ";
        throw Error("X");
    });
    settable->SetValue(1);
    const FuturePtr<int> fails = OnComplete(FailedFuture<int>(*executor, Failure("E")), Note("c"));
    EXPECT_EQ(journal, "a b c ");
    EXPECT_EQ(Outcome(succeeds), "1");
    EXPECT_EQ(Outcome(throws), "failed: X");
    EXPECT_EQ(Outcome(fails), "failed: E");
}

TEST_F(FuturesTest, ThreadsLoseNothingAndRepeatNothing) {
    constexpr int rounds = 300;
    constexpr int threads = 4;
    std::vector<SettableFuturePtr<int>> futures;
    for (int i = 0; i < rounds; ++i)
        futures.push_back(executor->CreateSettableFuture<int>());
    std::atomic<int> continued = 0, ended = 0, collected = 0;
    std::latch start(threads);
    // Threads 0 and 2 race to complete each future while all four register on it; the second
    // SetValue is ignored. Those two set the value before they wait in Get, so threads 1 and 3 are
    // not left waiting for ever.
    const auto work = [&](int thread) {
        start.arrive_and_wait();
        for (const SettableFuturePtr<int> &future : futures) {
            const auto all = AllOf(*executor, std::vector<FuturePtr<int>>{future, future});
            future->Then([&](int) { ++continued; })->Then([&] { ++continued; }, true);
            future->Finally([&] { ++ended; });
            if (thread % 2 == 0)
                future->SetValue(thread);
            collected += static_cast<int>(all->Get().completed.size());
        }
    };
    std::vector<std::thread> workers;
    for (int i = 0; i < threads; ++i)
        workers.emplace_back(work, i);
    for (std::thread &worker : workers)
        worker.join();
    // Asynchronous continuations are left to this Step, which must follow the joins so that none
    // is queued after it. Each thread adds two continuations and collects the same future twice,
    // so 2 * 4 * 300 gives 2400 for both, against 1200 final actions.
    executor.Step();
    EXPECT_EQ(continued, 2 * threads * rounds);
    EXPECT_EQ(ended, threads * rounds);
    EXPECT_EQ(collected, 2 * threads * rounds);
}

}
