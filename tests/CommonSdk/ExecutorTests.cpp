/*
 * Checks when queued actions, timers and futures run, by stepping an executor by hand. A pass runs
 * the waiting actions and then the timers that are due, and the fixture's journal records the
 * order. StepAt sets the clock for its pass, while Step runs one without moving time on. The last
 * tests cover pause and resume events and the conversion of times.
 */
#include "CommonSdk/SteppedExecutor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

namespace Kelvane::CommonSdk {

namespace {

class ExecutorTest : public testing::Test {
protected:
    auto Note(std::string text) {
        return [this, text] { journal += text + ' '; };
    }

    SteppedExecutor executor;
    std::string journal;
};

}

// The times count from 1000. A timer runs once the clock is past its due time, so a delay of 100
// does nothing at 1100 and runs at 1101. The asynchronous continuation is queued and waits for one
// more pass.
TEST_F(ExecutorTest, ADelayedResultIsContinuedInItsPassAndInTheNext) {
    const FuturePtr<int> future = executor->Execute(100, [] { return 7; });
    const FuturePtr<int> synchronous = future->Then([](int value) { return value + 1; });
    const FuturePtr<int> asynchronous = future->Then([](int value) { return value * 2; }, true);
    executor.StepAt(1050);
    executor.StepAt(1100);
    EXPECT_FALSE(future->IsDone());
    executor.StepAt(1101);
    EXPECT_EQ(synchronous->Value(), 8);
    EXPECT_FALSE(asynchronous->IsDone());
    executor.Step();
    EXPECT_EQ(asynchronous->Value(), 14);
}

TEST_F(ExecutorTest, WorkQueuedInAPassRunsInTheNext) {
    executor->Execute([this] {
        journal += "first ";
        executor->Execute(Note("next"));
        // A delay of -1 is due already, and timers follow the actions of a pass, so this runs
        // before the action queued just above it.
        executor->Execute(-1, Note("timer"));
    });
    executor->Execute(Note("second"));
    EXPECT_EQ(journal, "");
    executor.Step();
    EXPECT_EQ(journal, "first second timer ");
    executor.Step();
    EXPECT_EQ(journal, "first second timer next ");
}

TEST_F(ExecutorTest, AFailingActionOrTimerStopsNoOther) {
    const auto fail = [] { throw Error("E"); };
    executor.thread->ExecuteInUpdate(nullptr);
    executor.thread->ExecuteInUpdate(fail);
    executor.thread->ExecuteInUpdate(Note("action"));
    // Built directly so that Enabled can be read afterwards: a timer must end up disabled even if
    // its action throws.
    const auto failingTimer = std::make_shared<FrameTimerTask>(fail, 0, TimeFunctions::Instance(), executor.thread);
    failingTimer->Start();
    executor->Execute(0, Note("timer"));
    testing::internal::CaptureStderr();
    executor.StepAt(1001);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_THAT(log, testing::HasSubstr("Error executing an asynchronous action: E"));
    EXPECT_THAT(log, testing::HasSubstr("Error executing a HostsideTimerTask: E"));
    EXPECT_EQ(journal, "action timer ");
    EXPECT_FALSE(failingTimer->Enabled());
}

TEST_F(ExecutorTest, TimersRunByDueTimeAndThenByStart) {
    executor->Execute(20, Note("20"));
    executor->Execute(10, Note("10a"));
    executor->Execute(10, Note("10b"));
    executor->Execute(0, Note("0"));
    // Added to the current time this delay would overflow. It must not wrap round to a time in the
    // past and run at once.
    executor->Execute(std::numeric_limits<int64_t>::max(), Note("never"));
    executor.Step();
    EXPECT_EQ(journal, "");
    executor.StepAt(1001);
    EXPECT_EQ(journal, "0 ");
    executor.StepAt(1500);
    executor.StepAt(1'000'000);
    EXPECT_EQ(journal, "0 10a 10b 20 ");
}

TEST_F(ExecutorTest, CancellingStopsATimerButNotWhatAnswersWithAFuture) {
    // The action shares this token, so a count of 1 after one pass means that the cancelled timer
    // has let go of its action.
    const auto token = std::make_shared<int>();
    const FuturePtr<> cancelled = executor->Execute(100, [this, token] { journal += "never "; });
    // An action that answers with a future still runs after Cancel, although its own future
    // reports the cancellation.
    const FuturePtr<int> chained = executor->Execute(100, [this] {
        journal += "runs ";
        return executor->Execute([] { return 1; });
    });
    const FuturePtr<int> followed = executor->Execute(100, [this] { return executor->Execute([] { return 2; }); });
    cancelled->Cancel();
    chained->Cancel();
    executor.Step();
    EXPECT_EQ(token.use_count(), 1);
    executor.StepAt(1101);
    // The inner actions were queued during the pass at 1101 and need this further one.
    executor.Step();
    EXPECT_EQ(journal, "runs ");
    EXPECT_THROW(cancelled->Get(0), FutureCancelledException);
    EXPECT_THROW(chained->Get(0), FutureCancelledException);
    EXPECT_EQ(followed->Get(0), 2);
}

TEST_F(ExecutorTest, ATimerRunsOnceForEachStart) {
    const auto timer = std::make_shared<FrameTimerTask>(Note("run"), 10, TimeFunctions::Instance(), executor.thread);
    timer->Start();
    executor.StepAt(1005);
    timer->Stop();
    // The delay counts anew from here: 1005 plus 10 makes 1015, so nothing happens at 1012 and the
    // action runs at 1016.
    timer->Start();
    executor.StepAt(1012);
    EXPECT_EQ(journal, "");
    executor.StepAt(1016);
    executor.StepAt(1100);
    EXPECT_EQ(journal, "run ");
    timer->Start();
    executor.StepAt(1200);
    EXPECT_EQ(journal, "run run ");
}

TEST_F(ExecutorTest, WorksOnEveryThirdFrame) {
    SteppedExecutor third(3);
    third->Execute(Note("run"));
    third.Step();
    third.Step();
    EXPECT_EQ(journal, "");
    third.Step();
    EXPECT_EQ(journal, "run ");
}

TEST_F(ExecutorTest, AnActionMayEndTheExecutor) {
    auto app = std::make_unique<SteppedApp>();
    auto thread = std::make_shared<MainThread>(*app, TimeFunctions::Instance());
    thread->ExecuteInUpdate([&] {
        journal += "ends ";
        // Gives up the thread while its queue is being run. The action queued behind this one must
        // still run, and the second Step must not run anything again.
        thread.reset();
    });
    thread->ExecuteInUpdate(Note("still runs"));
    app->Step();
    app->Step();
    EXPECT_EQ(journal, "ends still runs ");
}

TEST_F(ExecutorTest, WorkForAnExecutorThatHasEndedFails) {
    const SettableFuturePtr<> source = executor->CreateSettableFuture();
    const FuturePtr<> orphan = source->Then(Note("never"), true);
    // With the executor gone the asynchronous continuation has nowhere to run, so its future must
    // fail instead of staying open.
    executor.executor.reset();
    source->SetValue(true);
    EXPECT_THROW(orphan->Get(0), InvalidOperationError);
}

TEST(CommonAppBehaviorTest, RaisesChangesOfStateOnly) {
    struct Listener : Target {
        void OnPause() { journal += "pause "; }
        void OnResume() { journal += "resume "; }
        std::string journal;
    };
    CommonAppBehavior app;
    Listener listener;
    app.OnPause.Add(Delegate(&listener, &Listener::OnPause));
    app.OnResume.Add(Delegate(&listener, &Listener::OnResume));
    app.Resume();
    app.Pause();
    app.Pause();
    EXPECT_TRUE(app.IsPaused());
    app.Resume();
    EXPECT_EQ(listener.journal, "pause resume ");
    // A newly built Delegate with the same target and method is enough to remove the first one,
    // and a second removal finds nothing.
    EXPECT_TRUE(app.OnPause.Remove(Delegate(&listener, &Listener::OnPause)));
    EXPECT_FALSE(app.OnPause.Remove(Delegate(&listener, &Listener::OnPause)));
    app.Pause();
    EXPECT_EQ(listener.journal, "pause resume ");
}

TEST(TimeFunctionsTest, TellsTheTimeAndTheConfiguredOffset) {
    const ManualClock clock(DateTime::FromUnixMilliseconds(86'399'999));
    EXPECT_EQ(TimeFunctions().CurrentTimeMillis(), 86'399'999);
    EXPECT_EQ(TimeFunctions().CurrentTimeMillisUnsigned(), 86'399'999u);
    EXPECT_EQ(TimeFunctions(TimeSpan::FromHours(-3.5)).TimeZoneOffsetSeconds(), -12600);
    EXPECT_EQ(TimeFunctions::Instance()->TimeZoneOffsetSeconds(), std::nullopt);
    EXPECT_EQ(TimeFunctions::EpochMillisToDateTime(int64_t{-1}).Year(), 1969);
    // As an unsigned number, all bits set is far beyond the range of dates. It must throw and not
    // be read as -1 like the signed value above.
    EXPECT_THROW(TimeFunctions::EpochMillisToDateTime(~uint64_t{0}), Error);
}

}
