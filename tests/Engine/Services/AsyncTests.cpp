/*
 * Checks in which order and for how long code is called back as frames pass. Receivers and actions
 * append letters to a shared trace, and the tests advance time by hand and compare the trace, so
 * each expected string is a sequence of calls. This covers the AsyncService with its receivers,
 * delays and deferred actions, the SecondTicker and the FrameProxy.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Services/FrameProxy.h"
#include "Engine/Services/SecondTicker.h"

#include <functional>

using testing::ElementsAre;
using testing::IsEmpty;

namespace Norvex {

namespace {

class AsyncTest : public EngineTest {
protected:
    template <typename Interface>
    struct Receiver : Target, Interface {
        Receiver(std::string &trace, char name) : trace(trace), name(name) {}
        void Note() {
            trace += name;
            // The action is taken out before it runs, so it happens in one frame only.
            if (const auto action = std::exchange(once, nullptr))
                action();
        }

        std::string &trace;
        char name;
        std::function<void()> once;
    };
    struct Updated : Receiver<IUpdateReceiver> {
        using Receiver::Receiver;
        void OnUpdate() override { Note(); }
    };
    struct LateUpdated : Receiver<ILateUpdateReceiver> {
        using Receiver::Receiver;
        void OnLateUpdate() override { Note(); }
    };
    Action Note(char name) {
        return [this, name] { trace += name; };
    }
    std::string NextTrace() {
        trace.clear();
        Step();
        return trace;
    }

    AsyncService &async = *Services::Async();
    std::string trace;
};

}

// C was added twice but is called once, and one removal is enough. D joins while the receivers are
// being called and has its first turn in the next frame. There n runs after the updates and before
// the late updates, whereas e ended the first frame.
TEST_F(AsyncTest, CallsReceiversNewestFirstAndDeferredActionsInTheirPhase) {
    Updated a(trace, 'A'), b(trace, 'B'), c(trace, 'C'), d(trace, 'D');
    LateUpdated x(trace, 'X'), y(trace, 'Y');
    for (Updated *receiver : {&a, &b, &c, &c})
        async.AddUpdateReceiver(*receiver);
    async.AddUpdateReceiver(x);
    async.AddUpdateReceiver(y);
    c.once = [&] {
        async.OnNextFrame(Note('n'));
        async.AtEndOfFrame(Note('e'));
        async.RemoveUpdateReceiver(c);
    };
    b.once = [&] { async.AddUpdateReceiver(d); };

    EXPECT_EQ(NextTrace(), "CBAYXe");
    EXPECT_EQ(NextTrace(), "DBAnYX");
}

// At half speed, 2 seconds of game time take 4 real ones: after three steps only 1.5 have passed.
TEST_F(AsyncTest, DelaysFollowGameTimeAndCanBeStopped) {
    FrameTime::SetScale(0.5f);
    async.AfterDelay(2, Note('d'));
    const Routine stopped = async.AfterDelay(2, Note('s'));
    async.Stop(stopped);
    Step(3, TimeSpan::FromSeconds(1));
    EXPECT_EQ(trace, "");
    StepSeconds(1);
    EXPECT_EQ(trace, "d");
}

// StopAll() takes effect within the frame, so neither X nor e follows. Receivers can be added
// again afterwards.
TEST_F(AsyncTest, StopAllForgetsReceiversAndActions) {
    Updated a(trace, 'A');
    LateUpdated x(trace, 'X');
    async.AddUpdateReceiver(a);
    async.AddUpdateReceiver(x);
    async.AtEndOfFrame(Note('e'));
    a.once = [&] { async.StopAll(); };
    EXPECT_EQ(NextTrace(), "A");
    async.AddUpdateReceiver(x);
    EXPECT_EQ(NextTrace(), "X");
}

TEST_F(AsyncTest, ADestroyedReceiverIsNotCalledAnyMore) {
    auto a = std::make_unique<Updated>(trace, 'A');
    Updated b(trace, 'B');
    async.AddUpdateReceiver(*a);
    async.AddUpdateReceiver(b);
    // B is newer and runs first, so A is destroyed in the very frame that would have called it.
    b.once = [&] { a.reset(); };
    EXPECT_EQ(NextTrace(), "B");
    EXPECT_EQ(NextTrace(), "B");
}

// The ticker counts game time: at double speed 0.75 real seconds are 1.5, which gives one tick,
// and 0.25 more give the second. The exception ends the round before b is reached, but not the
// ticker.
TEST_F(AsyncTest, TheTickerSurvivesThrowingSubscribers) {
    services.Bind<SecondTicker>();
    SecondTicker::Follow(Note('a'));
    SecondTicker::Follow([] { throw FormatError("no time"); });
    SecondTicker::Follow(Note('b'));
    FrameTime::SetScale(2);
    Step(3, TimeSpan::FromSeconds(0.25));
    EXPECT_EQ(trace, "a");
    StepSeconds(0.25);
    EXPECT_EQ(trace, "aa");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no time"), testing::HasSubstr("no time")));
}

TEST_F(AsyncTest, WhoFollowsTheTickerIsCalledOnceASecondUntilHeLeavesOrIsDestroyed) {
    struct Countdown : Target {
        explicit Countdown(int &calls) : calls(calls) {}
        void OnSecond() { ++calls; }
        int &calls;
    };
    int calls = 0;
    auto countdown = std::make_unique<Countdown>(calls);
    const Action tick(countdown.get(), &Countdown::OnSecond);
    // Without a ticker, as when the app ends, both do nothing.
    SecondTicker::Leave(tick);
    SecondTicker::Follow(tick);

    services.Bind<SecondTicker>();
    SecondTicker::Follow(tick);
    // Following twice still means one call a second, and a single Leave() ends it.
    SecondTicker::Follow(tick);
    StepSeconds(1);
    EXPECT_EQ(calls, 1);
    SecondTicker::Leave(tick);
    StepSeconds(1);
    EXPECT_EQ(calls, 1);
    SecondTicker::Follow(tick);
    countdown.reset();
    StepSeconds(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(AsyncTest, AFrameProxyCallsItsSubscribersInOrderUntilItIsDisposed) {
    FrameProxy *proxy = FrameProxy::New("Proxy", false);
    proxy->LateUpdateSubscribe([&](float) { trace += 'l'; });
    proxy->Subscribe([&](float delta) { trace += delta > 0 ? 'a' : '0'; });
    proxy->Subscribe([&](float) { trace += 'b'; });
    EXPECT_EQ(NextTrace(), "abl");
    // A raw pointer cannot tell that the proxy is gone; the Ref turns false.
    const Ref<FrameProxy> kept(proxy);
    proxy->Dispose();
    EXPECT_EQ(NextTrace(), "");
    EXPECT_FALSE(kept);
}

}
