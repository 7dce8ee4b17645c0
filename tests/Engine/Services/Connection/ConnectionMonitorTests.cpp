/*
 * Runs ConnectionMonitor against a test backend and a test client and records its
 * ConnectionChanged events. The state follows both the client's reports and the monitor's own
 * requests for /crossdomain.xml, and Step moves time on between them.
 */
#include "Engine/Services/Connection/ConnectionMonitor.h"

#include "Engine/EngineFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/TestClient.h"
#include "GameServices/persist/NullPersistence.h"
#include "StandIns/Backend/TestBackend.h"

using testing::ElementsAre;

namespace Norvex {

namespace {

struct ConnectionMonitorTest : EngineTest {
    ConnectionMonitorTest() {
        services.BindInstance<gs::Client>(client);
        Services::Event()->AddEventHandler<ConnectionChanged>(
            [this](const ConnectionChanged &event) { changes.push_back(event.connected); });
    }
    size_t Probes() { return backend.Requests("/crossdomain.xml").size(); }

    TestBackend backend;
    gs::persist::NullPersistence persistence;
    const std::shared_ptr<TestClient> client = std::make_shared<TestClient>(persistence);
    std::vector<bool> changes;
};

}

TEST_F(ConnectionMonitorTest, GoesByItsProbesAndTheClientAndAnswersEveryCaller) {
    ConnectionMonitor monitor({});
    Step(3);
    client->SetConnected(false);
    EXPECT_FALSE(monitor.Connected());
    for (const bool paused : {true, false}) {
        ApplicationPauseEvent event;
        event.paused = paused;
        Services::Event()->Dispatch(event);
        Step(3);
    }
    EXPECT_THAT(changes, ElementsAre(true, false, true));

    // The request gets no reply, so both callers wait for the timeout, which falls between 240 and
    // 310 steps, and then hear false. Three probes in all: one at the start, one on resuming and
    // one shared by the two callers.
    backend.AddFault("/crossdomain.xml", StandIns::Fault::Silent());
    std::vector<bool> answers;
    for (int caller = 0; caller < 2; ++caller)
        monitor.Ping([&](bool connected) { answers.push_back(connected); });
    Step(240);
    EXPECT_TRUE(answers.empty());
    Step(70);
    EXPECT_THAT(answers, ElementsAre(false, false));
    EXPECT_EQ(Probes(), 3u);
}

TEST_F(ConnectionMonitorTest, WithAnIntervalItNoticesTheBackendsReturn) {
    backend.Stop();
    // With a retry after one second the monitor finds the restarted backend by itself, without a
    // Ping or a pause.
    ConnectionMonitor monitor({.secondsBeforeRetry = 1});
    Step(30);
    EXPECT_FALSE(monitor.Connected());
    backend.Start();
    Step(60);
    EXPECT_THAT(changes, ElementsAre(false, true));
}

}
