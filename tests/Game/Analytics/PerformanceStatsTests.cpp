/*
 * Drives the performance handler with simulated frames and a simulated battery, and checks the
 * figures it gathers during a level. The fixture binds the client and the ticker before it
 * initializes the handler. From then on the tests only step time and dispatch level events, and
 * read the handler's fields.
 */
#include "Game/Analytics/Sources/PerformanceStatsEventsHandler.h"

#include "Engine/EngineFixture.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/TestClient.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "GameServices/persist/NullPersistence.h"
#include "Hostside/Device/Battery.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct PerformanceStatsTest : EngineTest {
    PerformanceStatsTest() {
        services.BindInstance<gs::Client>(std::make_shared<TestClient>(persistence));
        services.Bind<SecondTicker>();
        handler->Initialize();
        // The test client has no disk. That causes one error, and only the disk's figures are missing.
        EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
        EXPECT_EQ(handler->TotalSpace(), 0);
    }

    gs::persist::NullPersistence persistence;
    const Owned<PerformanceStatsEventsHandler> handler = CreateAsset<PerformanceStatsEventsHandler>();
};

TEST_F(PerformanceStatsTest, FramesAreSampledOnceASecondSinceTheLevelWasLoaded) {
    Step();
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    // Plays 61 frames of 1/60 s, 31 of 1/30 s and 9 of 1/9 s. Together they last about 3.05 s,
    // enough for three samples: 60, 30 and 9. Their average is 99 / 3 = 33.
    for (const int rate : {60, 30, 9})
        Step(rate + (rate > 9 ? 1 : 0), TimeSpan::FromSeconds(1.0 / rate));
    EXPECT_EQ(handler->CurrentFPS, 9);
    EXPECT_EQ(handler->AverageFPS, 33);
    EXPECT_EQ(handler->Spikes, 1);
    EXPECT_EQ(handler->MinFPS, 9);
    Services::Event()->Dispatch<ExitingLevel>();
    EXPECT_EQ(handler->Spikes, 0);
}

TEST_F(PerformanceStatsTest, OnlyABatteryThatRunsDownHasARate) {
    for (const BatteryStatus status : {BatteryStatus::Charging, BatteryStatus::Discharging}) {
        Battery::Set(0.8f, status);
        Step(10, TimeSpan::FromSeconds(0.1));
        Services::Event()->Dispatch<EnteringLevel>();
        Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
        // 3600 steps of 0.1 s are 6 minutes, a tenth of an hour. A loss of 0.02 in that time is a
        // rate of 0.2 an hour.
        Step(3600, TimeSpan::FromSeconds(0.1));
        Battery::Set(0.78f, status);
        Services::Event()->Dispatch<RoundEndEvent>();
        // A missing rate becomes -1, which fails for both states. While charging, the rate has to
        // be there and be 0.
        EXPECT_NEAR(handler->BatteryDrainRate.value_or(-1), status == BatteryStatus::Discharging ? 0.2 : 0, 0.001);
    }
}

}
}
