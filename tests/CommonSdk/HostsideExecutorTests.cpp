/*
 * Runs futures on a simulated engine stage. The fixture builds the app object, the main thread on
 * top of it and the executor on top of that, so the members must stay in this order. Steps of the
 * stage drive both the executor and the routines that wait for futures.
 */
#include "CommonSdk/Executor/Hostside/HostsideCommonAppBehavior.h"
#include "CommonSdk/Executor/MainThread.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/StageFixture.h"

#include <thread>

namespace Kelvane::CommonSdk {

namespace {

class HostsideExecutorTest : public StageTest, public Target {
public:
    void NotePause() { journal += "pause "; }
    void NoteResume() { journal += "resume "; }
    void NoteMessage(const std::string &message) { journal += message + ' '; }

protected:
    // Takes the future by value, so that the suspended routine keeps it alive. Waiting for a
    // failed future does not throw, hence the look at Exception() before the value is read.
    Routine Await(FuturePtr<int> future) {
        co_await future;
        journal += future->Exception() ? "failed " : std::to_string(future->Value()) + ' ';
    }

    HostsideCommonAppBehavior app{*SceneObject::New("Kelvane.CommonSdk")};
    std::shared_ptr<MainThread> thread = std::make_shared<MainThread>(app, TimeFunctions::Instance());
    std::shared_ptr<IExecutor> executor = std::make_shared<MainThreadExecutor>(TimeFunctions::Instance(), thread);
    std::string journal;
};

}

TEST_F(HostsideExecutorTest, TheAppFollowsTheEngineLayer) {
    app.OnPause.Add(Delegate(this, &HostsideExecutorTest::NotePause));
    app.OnResume.Add(Delegate(this, &HostsideExecutorTest::NoteResume));
    app.OnNativeMessage.Add(Delegate(this, &HostsideExecutorTest::NoteMessage));
    EXPECT_FALSE(app.IsPaused());
    for (const bool isPaused : {true, true, false})
        Stage::Current().SetPaused(isPaused);
    SendMessage("Kelvane.CommonSdk", "ReceiveNativeMessage", "key:0:answer");
    EXPECT_EQ(journal, "pause resume key:0:answer ");
}

TEST_F(HostsideExecutorTest, RoutinesWaitForFutures) {
    const SettableFuturePtr<int> failing = executor->CreateSettableFuture<int>();
    const SettableFuturePtr<int> completedElsewhere = executor->CreateSettableFuture<int>();
    Component *host = SceneObject::New("Host")->AddComponent<HostsideCommonAppBehavior::MainThreadComponent>();
    host->StartRoutine(Await(executor->Execute([] { return 7; })));
    host->StartRoutine(Await(failing));
    host->StartRoutine(Await(completedElsewhere));
    EXPECT_EQ(journal, "");
    Step();
    EXPECT_EQ(journal, "7 ");
    failing->Cancel();
    // The value comes from a foreign thread, but the routine resumes in a Step; the join makes
    // sure that the value is there before it.
    std::thread([&] { completedElsewhere->SetValue(8); }).join();
    Step(2);
    EXPECT_EQ(journal, "7 failed 8 ");
}

}
